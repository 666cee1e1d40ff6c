"""Makes src/ui/theme/onestJoined.woff2 from the package's cut files: apt-get install python3-fonttools python3-brotli

The package keeps Cyrillic letters, blanks and digits in different files, so a browser lays out each Russian word by
itself, which takes fifty times as long as a text from one file. The rouble sign stands in a third.
"""

from fontTools.subset import Subsetter
from fontTools.ttLib import TTFont
from fontTools.ttLib.tables import otTables

PACKAGE = "node_modules/@fontsource-variable/onest/files/onest-{}-wght-normal.woff2"
JOINED = "src/ui/theme/onestJoined.woff2"


def load(part, only=None):
    font = TTFont(PACKAGE.format(part), lazy=False)
    if only:
        subsetter = Subsetter()
        subsetter.populate(unicodes=only)
        subsetter.subset(font)
    font.ensureDecompiled()
    return font


def join(font, other):
    """Adds the glyphs of `other` that `font` lacks, with their widths, weights and kerning."""
    new = [name for name in other.getGlyphOrder() if name not in font["glyf"].glyphs]
    font.setGlyphOrder(font.getGlyphOrder() + new)
    for name in new:
        font["glyf"].glyphs[name] = other["glyf"].glyphs[name]
        font["gvar"].variations[name] = other["gvar"].variations[name]
        font["hmtx"].metrics[name] = other["hmtx"].metrics[name]
    font["glyf"].glyphOrder = font.getGlyphOrder()
    for table in font["cmap"].tables:
        table.cmap = {**other.getBestCmap(), **table.cmap}

    widths, other_widths = font["HVAR"].table, other["HVAR"].table
    stores = len(widths.VarStore.VarData)
    append_store(widths.VarStore, other_widths.VarStore)
    for name in new:
        widths.AdvWidthMap.mapping[name] = other_widths.AdvWidthMap.mapping[name] + (stores << 16)
    if other["GPOS"].table.LookupList.Lookup:
        join_positions(font, other)


def append_store(store, other):
    """Deltas of `other` keep their numbers within their part; the parts follow those of `store`."""
    regions = store.VarRegionList.Region
    for data in other.VarData:
        data.VarRegionIndex = [index + len(regions) for index in data.VarRegionIndex]
    store.VarData += other.VarData
    store.VarDataCount = len(store.VarData)
    regions += other.VarRegionList.Region
    store.VarRegionList.RegionCount = len(regions)


def join_positions(font, other):
    classes, other_classes = font["GDEF"].table, other["GDEF"].table
    classes.GlyphClassDef.classDefs = {**other_classes.GlyphClassDef.classDefs, **classes.GlyphClassDef.classDefs}
    sets = classes.MarkGlyphSetsDef.Coverage
    set_count = len(sets)
    sets += other_classes.MarkGlyphSetsDef.Coverage
    classes.MarkGlyphSetsDef.MarkSetCount = len(sets)
    store_count = len(classes.VarStore.VarData)
    append_store(classes.VarStore, other_classes.VarStore)

    positions, other_positions = font["GPOS"].table, other["GPOS"].table
    lookups = positions.LookupList.Lookup
    lookup_count = len(lookups)
    for lookup in other_positions.LookupList.Lookup:
        if lookup.LookupFlag & 16:
            lookup.MarkFilteringSet += set_count
        shift_deltas(lookup, store_count)
        lookups.append(lookup)
    positions.LookupList.LookupCount = len(lookups)
    features = {record.FeatureTag: record.Feature for record in positions.FeatureList.FeatureRecord}
    for record in other_positions.FeatureList.FeatureRecord:
        feature = features[record.FeatureTag]
        feature.LookupListIndex += [index + lookup_count for index in record.Feature.LookupListIndex]
        feature.LookupCount = len(feature.LookupListIndex)


def shift_deltas(value, count):
    """Every value that changes with the weight names its part of the store."""
    if isinstance(value, otTables.Device):
        if value.DeltaFormat == 0x8000:
            value.StartSize += count
    elif isinstance(value, (list, tuple)):
        for item in value:
            shift_deltas(item, count)
    elif isinstance(value, dict):
        shift_deltas(list(value.values()), count)
    elif hasattr(value, "__dict__"):
        shift_deltas(list(vars(value).values()), count)


onest = load("latin")
join(onest, load("cyrillic"))
join(onest, load("latin-ext", only=[ord("₽")]))
onest.flavor = "woff2"
onest.save(JOINED)
