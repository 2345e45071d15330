// What others drew and wrote, read as the game reads it: pictures, packs and marked-up text. libFuzzer looks
// for bytes that harm it; docs/schema.md tells how to run it, and ./check replays the examples in content/.

#include <cstdio>
#include <cstdlib>

#include "base/Log.h"
#include "base/Text.h"
#include "runtime/display/Gif.h"
#include "runtime/display/Photograph.h"
#include "runtime/files/Pack.h"
#include "runtime/text/TextLayout.h"

namespace velora::rt {
namespace {

void readPictures(const Bytes& file) {
  PictureData::decode(file);
  Gif::read(file);
  Photograph::read(file, 100);
}

void readPack(const Bytes& file) {
  const auto pack = Pack::open(std::make_shared<const Bytes>(file));
  if (!pack) return;
  for (const std::string& name : pack->names()) {
    pack->picture(name);
    pack->clip(name);
    pack->data(name);
  }
}

/// What was escaped shows as it was written, and is nothing but text.
void readText(const std::string& text) {
  TextLayout().set(MarkedText::parse(text, {}), TextLayout::Longer::Wraps, 200);
  const MarkedText plain = MarkedText::parse(escapeMarkup(text), {});
  const bool marked =
      !plain.pictures.empty() || plain.runs.size() > 1 ||
      (!plain.runs.empty() && (!plain.runs[0].link.empty() || plain.runs[0].format != TextFormat()));
  if (!marked && plain.text == text) return;
  std::fprintf(stderr, "shows as\n%s\n", plain.text.c_str());
  std::abort();
}

}  // namespace
}  // namespace velora::rt

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  using namespace velora;
  traceTo() = [](const std::string&) {};
  const rt::Bytes file(data, data + size);
  rt::readPictures(file);
  rt::readPack(file);
  rt::readText(validUtf8(rt::textOf(file)));
  return 0;
}
