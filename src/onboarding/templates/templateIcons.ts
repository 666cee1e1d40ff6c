/*
 * Maps the icon names stored in templates to components, with a default for the rest. The name may
 * come from a model's answer, so it can be any text.
 */
import Activity from 'lucide-react/icons/activity';
import Bot from 'lucide-react/icons/bot';
import Camera from 'lucide-react/icons/camera';
import Code from 'lucide-react/icons/code';
import Coffee from 'lucide-react/icons/coffee';
import Cpu from 'lucide-react/icons/cpu';
import Factory from 'lucide-react/icons/factory';
import Hammer from 'lucide-react/icons/hammer';
import Laptop from 'lucide-react/icons/laptop';
import Music from 'lucide-react/icons/music';
import Package from 'lucide-react/icons/package';
import Scissors from 'lucide-react/icons/scissors';
import ShoppingBag from 'lucide-react/icons/shopping-bag';
import Sparkles from 'lucide-react/icons/sparkles';
import Truck from 'lucide-react/icons/truck';
import Wand2 from 'lucide-react/icons/wand-sparkles';
import Wrench from 'lucide-react/icons/wrench';

/**
 * The keys are the local import names, hence 'Wand2' for `wand-sparkles`. In a Map, a name like
 * 'constructor' finds nothing inherited.
 */
const TEMPLATE_ICONS = new Map(
  Object.entries({
    Hammer,
    Code,
    ShoppingBag,
    Wrench,
    Truck,
    Sparkles,
    Coffee,
    Scissors,
    Laptop,
    Factory,
    Cpu,
    Music,
    Camera,
    Activity,
    Bot,
    Wand2,
  }),
);

export const templateIcon = (name: string) => TEMPLATE_ICONS.get(name) ?? Package;
