// Renders the staged art at twice its design size and packs it.
//
//   artpack STAGING OUTPUT CACHE
//
// A folder NAME.pack/ in the staging folder becomes the pack file NAME.pack in the output folder (Pack.h has
// its form):
//   SYMBOL.svg, SYMBOL.png    a picture; SVG files are drawn at two pixels a unit
//   SYMBOL.clip.json          named children over frames, the fields of ClipData
//   SYMBOL.data               a byte table, as it is
// Outside such folders X.svg becomes X.png, and X.jpg.svg or X.PNG.svg just loses its .svg; X.tiles.svg is cut
// into tiles of 200 by 200 units, X/COLUMN_ROW.jpg from 0_0 on. All are in PNG form and say their resolution;
// other files are copied (X.data becomes X).
//
// Drawn pictures are kept in the cache folder by what their source says, so that a second run draws only what
// is new. Files of an earlier run that nothing stands for any more are removed from the output folder; what
// others put there stays.

#include <cairo.h>
#include <librsvg/rsvg.h>
#include <unistd.h>
#include <zlib.h>

#include <atomic>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iostream>
#include <map>
#include <mutex>
#include <nlohmann/json.hpp>
#include <set>
#include <thread>
#include <vector>

namespace {

namespace fs = std::filesystem;
using Bytes = std::vector<std::uint8_t>;
using nlohmann::json;

constexpr int kDensity = 2;
constexpr int kTile = 200 * kDensity;  // pixels

std::atomic<bool> failed = false;
std::mutex printing;

void complain(const fs::path& file, const std::string& what) {
  const std::lock_guard lock(printing);
  std::cerr << file.string() << ": " << what << "\n";
  failed = true;
}

Bytes read(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

/// Replaces a file as a whole, and leaves one alone that says the same.
void write(const fs::path& path, const Bytes& content) {
  if (fs::exists(path) && fs::file_size(path) == content.size() && read(path) == content) return;
  fs::create_directories(path.parent_path());
  static std::atomic<int> count = 0;  // several runs may share a cache
  const fs::path part =
      path.string() + "." + std::to_string(getpid()) + "-" + std::to_string(++count) + ".part";
  std::ofstream(part, std::ios::binary)
      .write(reinterpret_cast<const char*>(content.data()), static_cast<std::streamsize>(content.size()));
  fs::rename(part, path);
}

std::string hashOf(const Bytes& content) {
  std::uint64_t a = 14695981039346656037ull, b = 0x9E3779B97F4A7C15ull;
  for (std::uint8_t byte : content) {
    a = (a ^ byte) * 1099511628211ull;
    b = (b + byte) * 6364136223846793005ull + 1442695040888963407ull;
  }
  char text[33];
  std::snprintf(text, sizeof text, "%016llx%016llx", static_cast<unsigned long long>(a),
                static_cast<unsigned long long>(b));
  return text;
}

struct Picture {
  int width = 0, height = 0, density = 1;
  Bytes packed;  // deflated pixels, blue green red alpha, not multiplied
  std::size_t size = 0;
};

Picture taken(cairo_surface_t* surface, int density) {
  cairo_surface_flush(surface);
  Picture picture{
      cairo_image_surface_get_width(surface), cairo_image_surface_get_height(surface), density, {}, 0};
  const int stride = cairo_image_surface_get_stride(surface);
  const unsigned char* data = cairo_image_surface_get_data(surface);
  Bytes pixels(static_cast<std::size_t>(picture.width) * picture.height * 4);
  for (int y = 0; y < picture.height; ++y) {
    for (int x = 0; x < picture.width; ++x) {
      const unsigned char* from = data + static_cast<std::ptrdiff_t>(y) * stride + x * 4;
      std::uint8_t* to = &pixels[(static_cast<std::size_t>(y) * picture.width + x) * 4];
      const int alpha = from[3];
      for (int c = 0; c < 3; ++c) {
        to[c] =
            static_cast<std::uint8_t>(alpha == 0 ? 0 : std::min(255, (from[c] * 255 + alpha / 2) / alpha));
      }
      to[3] = static_cast<std::uint8_t>(alpha);
    }
  }
  uLongf length = compressBound(pixels.size());
  picture.packed.resize(length);
  compress2(picture.packed.data(), &length, pixels.data(), pixels.size(), 6);
  picture.packed.resize(length);
  picture.size = pixels.size();
  return picture;
}

/// An SVG file on a surface of twice its size; none when it cannot be read.
cairo_surface_t* draw(const fs::path& file) {
  GError* error = nullptr;
  RsvgHandle* handle = rsvg_handle_new_from_file(file.c_str(), &error);
  if (!handle) {
    complain(file, error->message);
    g_error_free(error);
    return nullptr;
  }
  double width = 0, height = 0;
  if (!rsvg_handle_get_intrinsic_size_in_pixels(handle, &width, &height)) {
    complain(file, "needs a width and a height");
    g_object_unref(handle);
    return nullptr;
  }
  const int pixelWidth = std::max(1, static_cast<int>(std::ceil(width * kDensity)));
  const int pixelHeight = std::max(1, static_cast<int>(std::ceil(height * kDensity)));
  cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, pixelWidth, pixelHeight);
  cairo_t* cairo = cairo_create(surface);
  const RsvgRectangle area{0, 0, width * kDensity, height * kDensity};
  if (!rsvg_handle_render_document(handle, cairo, &area, &error)) {
    complain(file, error->message);
    g_error_free(error);
    cairo_surface_destroy(surface);
    surface = nullptr;  // half a picture must not be kept
  }
  cairo_destroy(cairo);
  g_object_unref(handle);
  return surface;
}

void put(Bytes& bytes, std::uint32_t number) {
  for (int shift = 0; shift < 32; shift += 8) bytes.push_back(static_cast<std::uint8_t>(number >> shift));
}

std::uint32_t get(const Bytes& bytes, std::size_t at) {
  return bytes[at] | std::uint32_t{bytes[at + 1]} << 8 | std::uint32_t{bytes[at + 2]} << 16 |
         std::uint32_t{bytes[at + 3]} << 24;
}

/// The picture of a source file, from the cache when it has been drawn before.
Picture pictureOf(const fs::path& file, const fs::path& cache) {
  const fs::path kept = cache / hashOf(read(file));
  if (fs::exists(kept)) {
    const Bytes stored = read(kept);
    if (stored.size() > 16) {
      return {static_cast<int>(get(stored, 0)), static_cast<int>(get(stored, 4)),
              static_cast<int>(get(stored, 8)), Bytes(stored.begin() + 16, stored.end()), get(stored, 12)};
    }
  }
  const bool vector = file.extension() == ".svg";
  cairo_surface_t* surface = vector ? draw(file) : cairo_image_surface_create_from_png(file.c_str());
  if (!surface || cairo_surface_status(surface) != CAIRO_STATUS_SUCCESS) {
    complain(file, "cannot be read as a picture");
    return {};
  }
  Picture picture = taken(surface, vector ? kDensity : 1);
  cairo_surface_destroy(surface);
  Bytes stored;
  for (std::size_t number :
       {static_cast<std::size_t>(picture.width), static_cast<std::size_t>(picture.height),
        static_cast<std::size_t>(picture.density), picture.size}) {
    put(stored, static_cast<std::uint32_t>(number));
  }
  stored.insert(stored.end(), picture.packed.begin(), picture.packed.end());
  write(kept, stored);
  return picture;
}

Bytes packOf(const fs::path& folder, const fs::path& cache) {
  json entries = json::array();
  Bytes blobs;
  std::set<fs::path> files;
  for (const auto& file : fs::directory_iterator(folder)) files.insert(file.path());
  for (const fs::path& file : files) {
    const std::string name = file.filename();
    const auto symbol = [&](std::string_view ending) { return name.substr(0, name.size() - ending.size()); };
    const auto blob = [&](json& entry, const Bytes& packed, std::size_t size) {
      entry["offset"] = blobs.size();
      entry["packed"] = packed.size();
      entry["size"] = size;
      blobs.insert(blobs.end(), packed.begin(), packed.end());
      entries.push_back(entry);
    };
    if (name.ends_with(".svg") || name.ends_with(".png")) {
      const Picture picture = pictureOf(file, cache);
      json entry{{"name", symbol(".svg")},
                 {"kind", "picture"},
                 {"width", picture.width},
                 {"height", picture.height},
                 {"density", picture.density}};
      blob(entry, picture.packed, picture.size);
    } else if (name.ends_with(".clip.json")) {
      const Bytes text = read(file);
      json entry = json::parse(text.begin(), text.end(), nullptr, false);
      if (!entry.is_object()) {
        complain(file, "is no JSON object");
        continue;
      }
      entry["name"] = symbol(".clip.json");
      entry["kind"] = "clip";
      entries.push_back(entry);
    } else if (name.ends_with(".data")) {
      const Bytes plain = read(file);
      uLongf length = compressBound(plain.size());
      Bytes packed(length);
      compress2(packed.data(), &length, plain.data(), plain.size(), 9);
      packed.resize(length);
      json entry{{"name", symbol(".data")}, {"kind", "data"}};
      blob(entry, packed, plain.size());
    } else {
      complain(file, "is neither .svg, .png, .clip.json nor .data");
    }
  }
  const std::string index = json{{"entries", entries}}.dump();
  Bytes pack{'V', 'P', 'A', 'K'};
  put(pack, 1);
  put(pack, static_cast<std::uint32_t>(index.size()));
  pack.insert(pack.end(), index.begin(), index.end());
  pack.insert(pack.end(), blobs.begin(), blobs.end());
  return pack;
}

/// In PNG form, which says that it has two pixels a unit.
Bytes pngOf(cairo_surface_t* surface) {
  Bytes file;
  cairo_surface_write_to_png_stream(
      surface,
      [](void* out, const unsigned char* data, unsigned length) {
        static_cast<Bytes*>(out)->insert(static_cast<Bytes*>(out)->end(), data, data + length);
        return CAIRO_STATUS_SUCCESS;
      },
      &file);
  constexpr std::uint8_t kPerMetre[4] = {0, 0, 0x16, 0x25};  // 5669, that is 144 dpi
  Bytes chunk{0, 0, 0, 9, 'p', 'H', 'Y', 's'};
  chunk.insert(chunk.end(), kPerMetre, kPerMetre + 4);
  chunk.insert(chunk.end(), kPerMetre, kPerMetre + 4);
  chunk.push_back(1);
  const uLong sum = crc32(0, chunk.data() + 4, static_cast<uInt>(chunk.size() - 4));
  for (int shift = 24; shift >= 0; shift -= 8) chunk.push_back(static_cast<std::uint8_t>(sum >> shift));
  constexpr std::ptrdiff_t kHeader = 8 + 25;  // the signature and the first chunk
  file.insert(file.begin() + kHeader, chunk.begin(), chunk.end());
  return file;
}

/// A loose picture.
Bytes pngOf(const fs::path& from, const fs::path& cache) {
  const fs::path kept = cache / (hashOf(read(from)) + ".png");
  if (fs::exists(kept)) return read(kept);
  cairo_surface_t* surface = draw(from);
  if (!surface) return {};
  const Bytes file = pngOf(surface);
  cairo_surface_destroy(surface);
  write(kept, file);
  return file;
}

/// A folder of the cache that holds a picture's tiles.
fs::path tilesOf(const fs::path& from, const fs::path& cache) {
  const fs::path folder = cache / (hashOf(read(from)) + ".tiles"), first = folder / "0_0.jpg";
  if (fs::exists(first)) return folder;
  cairo_surface_t* surface = draw(from);
  if (!surface) return {};
  const int columns = (cairo_image_surface_get_width(surface) + kTile - 1) / kTile;
  const int rows = (cairo_image_surface_get_height(surface) + kTile - 1) / kTile;
  for (int i = columns * rows - 1; i >= 0; --i) {  // the first one last: where it is, all are
    const int x = i % columns, y = i / columns;
    cairo_surface_t* tile = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, kTile, kTile);
    cairo_t* cairo = cairo_create(tile);
    cairo_set_source_surface(cairo, surface, -x * kTile, -y * kTile);
    cairo_paint(cairo);
    cairo_destroy(cairo);
    write(folder / (std::to_string(x) + "_" + std::to_string(y) + ".jpg"), pngOf(tile));
    cairo_surface_destroy(tile);
  }
  cairo_surface_destroy(surface);
  return folder;
}

bool insidePack(const fs::path& relative) {
  for (fs::path up = relative.parent_path(); !up.empty(); up = up.parent_path()) {
    if (up.extension() == ".pack") return true;
  }
  return false;
}

using Jobs = std::vector<std::function<void()>>;

void run(const Jobs& jobs) {
  std::atomic<std::size_t> next = 0;
  std::vector<std::thread> workers;
  for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i) {
    workers.emplace_back([&] {
      for (std::size_t job; (job = next++) < jobs.size();) jobs[job]();
    });
  }
  for (std::thread& worker : workers) worker.join();
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 4) {
    std::cerr << "usage: artpack STAGING OUTPUT CACHE\n";
    return 2;
  }
  const fs::path staging = arguments[1], output = arguments[2], cache = arguments[3];
  fs::create_directories(cache);

  std::set<std::string> made;
  std::mutex making;
  Jobs draw, build;  // every picture first, each on its own; then the files made of them
  for (const auto& item : fs::recursive_directory_iterator(staging)) {
    const fs::path from = item.path(), relative = fs::relative(from, staging);
    const bool picture = relative.extension() == ".svg" || relative.extension() == ".png";
    if (insidePack(relative)) {
      if (picture) draw.emplace_back([=] { pictureOf(from, cache); });
    } else if (item.is_directory()) {
      if (relative.extension() != ".pack") continue;
      made.insert(relative);
      build.emplace_back([=] { write(output / relative, packOf(from, cache)); });
    } else if (relative.string().ends_with(".tiles.svg")) {
      draw.emplace_back([=, &made, &making] {
        const fs::path tiles = tilesOf(from, cache);
        if (tiles.empty()) return;
        for (const auto& tile : fs::directory_iterator(tiles)) {
          const fs::path name =
              fs::path(relative).replace_extension().replace_extension() / tile.path().filename();
          write(output / name, read(tile));
          const std::lock_guard lock(making);
          made.insert(name);
        }
      });
    } else if (relative.extension() == ".svg") {
      const fs::path stem = fs::path(relative).replace_extension();
      const bool named = stem.extension() == ".jpg" || stem.extension() == ".PNG";
      const fs::path name = named ? stem : fs::path(stem.string() + ".png");
      made.insert(name);
      draw.emplace_back([=] { write(output / name, pngOf(from, cache)); });
    } else {
      const fs::path name =
          relative.extension() == ".data" ? fs::path(relative).replace_extension() : relative;
      made.insert(name);
      build.emplace_back([=] { write(output / name, read(from)); });
    }
  }
  run(draw);
  run(build);

  const fs::path list = staging.string() + ".made";  // what the last run made
  std::ifstream earlier(list);
  for (std::string name; std::getline(earlier, name);) {
    if (!made.count(name)) fs::remove(output / name);
  }
  std::string names;
  for (const std::string& name : made) names += name + "\n";
  write(list, Bytes(names.begin(), names.end()));
  return failed ? 1 : 0;
}
