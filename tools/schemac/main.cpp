// schemac --check FOLDER [--only PATH]   reports what is wrong in the .schema files below FOLDER
// schemac FOLDER --out FOLDER            writes the headers and tables of all of them

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>

#include "Schema.h"

namespace fs = std::filesystem;

namespace {

schemac::Schema read(const fs::path& folder, schemac::Problems& problems) {
  std::vector<fs::path> paths;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    if (entry.is_regular_file() && entry.path().extension() == ".schema") paths.push_back(entry.path());
  }
  std::sort(paths.begin(), paths.end());
  schemac::Schema schema;
  for (const fs::path& path : paths) {
    std::ostringstream text;
    text << std::ifstream(path, std::ios::binary).rdbuf();
    schema.files.push_back(
        schemac::parse(path.lexically_relative(folder).generic_string(), text.str(), problems));
  }
  schemac::check(schema, problems);
  return schema;
}

/// Whether `file` is `only` or lies in it. `only` may be written from the project's or the sources' folder.
bool wanted(const std::string& file, const std::string& folder, const std::string& only) {
  if (only.empty()) return true;
  fs::path asked = fs::weakly_canonical(only), full = fs::weakly_canonical(fs::path(folder) / file);
  if (!fs::exists(asked)) asked = fs::weakly_canonical(fs::path(folder) / only);
  return std::mismatch(asked.begin(), asked.end(), full.begin(), full.end()).first == asked.end();
}

}  // namespace

int main(int argc, char** argv) {
  std::string folder, out, only;
  bool check = false, clear = argc > 1;
  for (int i = 1; i < argc; ++i) {
    std::string argument = argv[i];
    if (argument == "--check")
      check = true;
    else if (argument == "--only" && i + 1 < argc)
      only = argv[++i];
    else if (argument == "--out" && i + 1 < argc)
      out = argv[++i];
    else if (folder.empty() && argument[0] != '-')
      folder = argument;
    else
      clear = false;
  }
  if (!clear || folder.empty() || check != out.empty()) {
    std::cerr << "Usage: schemac --check FOLDER [--only PATH], or schemac FOLDER --out FOLDER\n";
    return 2;
  }

  schemac::Problems problems;
  schemac::Schema schema = read(folder, problems);
  int count = 0;
  for (const schemac::Problem& problem : problems.sorted()) {
    if (!wanted(problem.place.file, folder, only)) continue;
    std::cout << (fs::path(folder) / problem.place.file).lexically_normal().generic_string() << ":"
              << problem.place.line << ": " << problem.text << "\n";
    ++count;
  }
  if (count > 0) return 1;
  if (!check) schemac::writeCpp(schema, out);
  return 0;
}
