// Runs before everything else, also where nothing else can: older versions find no way into the modules of the rest.
const [major, minor] = process.versions.node.split('.').map(Number);
const works = major > 22 || (major === 22 && minor >= 10) || (major === 20 && minor >= 19);
if (!works) {
  console.error(`Duroz needs Node 22 (from 22.13), 24 or newer. This is ${process.version}.`);
  process.exit(1);
}
