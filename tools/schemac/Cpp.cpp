// Writes C++: for each file a header of structs and a source with their descriptions, and one list of all
// types.

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <functional>
#include <set>
#include <sstream>

#include "Schema.h"

namespace schemac {
namespace {

namespace fs = std::filesystem;

/// C++ keeps some names for itself, and every record has a few members of its own.
std::string cppName(const std::string& name) {
  // `encode`, `decode` and `wireType` are the records' own members. A field `class` becomes the
  // member `class_`, while its description keeps the name from the schema.
  static const std::set<std::string> taken = {
      "auto",      "bool",    "break",    "case",    "catch",     "char",   "class",    "const",
      "continue",  "default", "delete",   "do",      "double",    "else",   "enum",     "explicit",
      "export",    "extern",  "false",    "float",   "for",       "friend", "goto",     "if",
      "inline",    "int",     "long",     "mutable", "namespace", "new",    "operator", "private",
      "protected", "public",  "register", "return",  "short",     "signed", "sizeof",   "static",
      "struct",    "switch",  "template", "this",    "throw",     "true",   "try",      "typedef",
      "typename",  "union",   "unsigned", "using",   "virtual",   "void",   "volatile", "while",
      "and",       "or",      "not",      "xor",     "encode",    "decode", "wireType", "concept",
      "requires"};
  return taken.count(name) ? name + "_" : name;
}

std::string cppPath(const std::string& path) {
  std::string cpp;
  std::istringstream steps(path);
  // Each step is looked up by itself, because a whole path is never in the list: `head.new`
  // becomes `head.new_`.
  for (std::string step; std::getline(steps, step, '.');) cpp += (cpp.empty() ? "" : ".") + cppName(step);
  return cpp;
}

// Leaves a file alone when its content is the same, so its time of change stays and a build that
// goes by it does not compile the file's users again. Both sides are binary, so the bytes are
// compared as they are.
void writeIfNew(const fs::path& path, const std::string& text) {
  std::ostringstream old;
  if (fs::exists(path)) old << std::ifstream(path, std::ios::binary).rdbuf();
  // Existence is asked here too, so that an empty text still makes a file that is not there yet.
  if (fs::exists(path) && old.str() == text) return;
  fs::create_directories(path.parent_path());
  std::ofstream(path, std::ios::binary) << text;
}

// Relies on a schema that has passed check(): numbers are resolved, fields are linked to their
// records and list elements are marked. Its maps use the addresses of files and records as keys,
// so the schema must outlive the writer and stay unchanged.
class Writer {
 public:
  Writer(const Schema& schema, const std::string& folder) : schema_(schema), folder_(folder) {}

  void run() {
    // header() asks for the home of every file, so all homes are found before the first header is
    // written.
    findHeaders();
    for (const File& file : schema_.files) {
      writeIfNew(folder_ / (file.path + ".h"), header(file));
      writeIfNew(folder_ / (file.path + ".cpp"), source(file));
    }
    writeIfNew(folder_ / "wire/types.cpp", list());
    // Comes last because the directory iterator needs a folder that exists, and the writing above
    // makes sure of that.
    removeOthers();
  }

 private:
  /// What a schema that has gone left behind could still be included.
  void removeOthers() {
    // The paths are gathered first and removed afterwards, since removing entries during the
    // iteration may upset it.
    std::vector<fs::path> left;
    for (const auto& entry : fs::recursive_directory_iterator(folder_)) {
      // Takes the last extension off: `game/login.schema.h` becomes `game/login.schema`, which is
      // compared with the files' paths. `wire/types.cpp` becomes `wire/types`, has no `.schema`
      // left and so is kept.
      const fs::path schema = entry.path().lexically_relative(folder_).replace_extension();
      const auto isIts = [&](const File& file) { return file.path == schema.generic_string(); };
      if (schema.extension() == ".schema" && std::none_of(schema_.files.begin(), schema_.files.end(), isIts))
        left.push_back(entry.path());
    }
    for (const fs::path& path : left) fs::remove(path);
  }

  // Headers

  /// A struct needs the whole structs of its fields before it, but only the names of a union's arms. Files
  /// that need one another share the header of the first of them.
  void findHeaders() {
    // This has to be complete before the next loop, as a field may hold a record of a file that
    // comes later.
    for (const File& file : schema_.files) {
      for (const auto& record : file.records) fileOf_[record.get()] = &file;
    }
    for (const File& file : schema_.files) {
      for (const auto& record : file.records) {
        if (record->isUnion) continue;
        for (const Field& field : record->fields) {
          // Only direct needs are noted, and never a file's need of itself; leadsTo() follows them
          // further.
          if (field.record && fileOf_[field.record] != &file) needs_[&file].insert(fileOf_[field.record]);
        }
      }
    }
    for (const File& file : schema_.files) {
      // The home is the file with the smallest path among those that need each other, so all of
      // them choose the same one. If `a` and `b` need each other and `c` needs `b`, then `a` is
      // home to `a` and `b`, and `c` keeps its own header.
      const File* home = &file;
      for (const File& other : schema_.files) {
        if (other.path < home->path && leadsTo(&file, &other) && leadsTo(&other, &file)) home = &other;
      }
      homeOf_[&file] = home;
    }
  }

  // Follows the needs over any number of files; a file leads to itself at once.
  bool leadsTo(const File* from, const File* to) {
    std::set<const File*> seen;
    std::function<bool(const File*)> walk = [&](const File* file) {
      if (file == to) return true;
      if (!seen.insert(file).second) return false;
      // any_of() copies `walk`, but the copies share `seen`, which is captured by reference.
      // Looking up a file without needs adds an empty entry to the map, which leaves the iterators
      // in use valid.
      return std::any_of(needs_[file].begin(), needs_[file].end(), walk);
    };
    return walk(from);
  }

  // Gives one of three headers: constants alone for a file without records, a single include for a
  // file whose home is another, or the full text for all files that have their home here.
  std::string header(const File& file) {
    std::ostringstream out;
    out << "#pragma once\n\n// Generated from " << file.path << ".\n\n";
    if (file.records.empty()) {
      out << "#include <cstdint>\n\nnamespace " << file.protocol << " {\n\n";
      constants(out, file);
      out << "}  // namespace " << file.protocol << "\n";
      return out.str();
    }
    // The constants of this file are in the home's header too, so the include is all that its
    // users need.
    if (homeOf_[&file] != &file) {
      out << "#include \"" << homeOf_[&file]->path << ".h\"\n";
      return out.str();
    }
    // Collects the files that this header carries. Needs between them call for no include; for
    // others the header of their home is included, and the set names each once and in a steady
    // order.
    std::vector<const File*> files;
    std::set<std::string> includes;
    for (const File& other : schema_.files) {
      if (homeOf_[&other] != &file) continue;
      files.push_back(&other);
      for (const File* needed : needs_[&other]) {
        if (homeOf_[needed] != &file) includes.insert(homeOf_[needed]->path);
      }
    }
    out << "#include \"wire/Record.h\"\n";
    for (const std::string& include : includes) out << "#include \"" << include << ".h\"\n";
    out << "\nnamespace " << file.protocol << " {\n\nusing velora::wire::UInt64;\n\n";
    // Constants and names come before the structs, so that the arms of a union can name a record
    // whose struct follows later.
    for (const File* part : files) constants(out, *part);
    names(out, files);
    // Shared by all parts, because structOf() may write a record of a later file early, when an
    // earlier one holds it.
    std::set<const Record*> written;
    for (const File* part : files) {
      for (const auto& record : part->records) structOf(out, *record, files, written);
    }
    out << "}  // namespace " << file.protocol << "\n";
    return out.str();
  }

  static void doc(std::ostream& out, const std::string& text) {
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) out << "/// " << line << "\n";
  }

  static void constants(std::ostream& out, const File& file) {
    for (const auto& constant : file.constants) {
      doc(out, constant->doc);
      // From 2147483648 on a number no longer fits into int32_t. The upper end needs no test,
      // since check() reports what goes beyond 32 bits.
      const bool wide = constant->number > INT32_MAX;
      out << "inline constexpr std::" << (wide ? "uint32_t " : "int32_t ") << constant->name << " = "
          << constant->number << ";\n";
    }
    if (!file.constants.empty()) out << "\n";
  }

  // Gathers the records themselves and those their fields name, from other headers too, as a union
  // adds no include for the records of its arms. The set declares each name once.
  void names(std::ostream& out, const std::vector<const File*>& files) {
    std::set<std::string> names;
    for (const File* file : files) {
      for (const auto& record : file->records) {
        names.insert(record->name);
        for (const Field& field : record->fields) {
          if (field.record) names.insert(field.record->name);
        }
      }
    }
    for (const std::string& name : names) out << "VELORA_WIRE_NAME(" << name << ")\n";
    if (!names.empty()) out << "\n";
  }

  void structOf(std::ostream& out, const Record& record, const std::vector<const File*>& files,
                std::set<const Record*>& written) {
    // Marked before the fields are followed, so that each struct is written once and the recursion
    // ends even on a circle.
    if (!written.insert(&record).second) return;
    if (!record.isUnion) {
      for (const Field& field : record.fields) {  // those of this header that must be complete
        // Structs of other headers come in through the includes; only those of this header have to
        // be put in order here.
        if (field.record && std::find(files.begin(), files.end(), fileOf_[field.record]) != files.end()) {
          structOf(out, *field.record, files, written);
        }
      }
    }
    doc(out, record.doc);
    out << "struct " << record.name << " {\n";
    for (const Field& field : record.fields) {
      std::istringstream lines(field.doc);
      for (std::string line; std::getline(lines, line);) out << "  /// " << line << "\n";
      // Single numbers start at 0, as they would otherwise be left without a value; strings and
      // vectors start out empty by themselves.
      out << "  " << memberType(record, field) << " " << cppName(field.name)
          << (isPlainNumber(record, field) ? " = 0;\n" : ";\n");
    }
    out << "\n  VELORA_WIRE_" << (record.isUnion ? "UNION(" : "RECORD(") << record.name << ", "
        << record.base.number << ", " << record.current.number << ")\n";
    for (const Field& field : record.fields) {
      out << "  static constexpr std::uint32_t VERSION_" << field.name << " = " << field.version() << ";\n";
    }
    std::string asking;
    for (const Field& field : record.fields) {
      // A field that asks must have a selector, for its number is read without a test.
      if (field.asks) asking += (asking.empty() ? "" : ", ") + std::to_string(field.selector->number);
    }
    // Left out when no field asks, because C++ has no arrays of length zero.
    if (!asking.empty()) out << "  static constexpr std::int32_t ASKS[] = {" << asking << "};\n";
    out << "};\n\n";
  }

  static bool isPlainNumber(const Record& record, const Field& field) {
    return !record.isUnion && field.form == Field::Form::One && isNumber(field.type);
  }

  std::string memberType(const Record& record, const Field& field) {
    // Numbers widen to 32 bits in memory: u8 becomes std::uint32_t and i16 becomes std::int32_t.
    // The width from the schema is kept in the description that describe() writes.
    std::string type = field.type == "text"   ? "std::string"
                       : field.type == "id64" ? "UInt64"
                       : isNumber(field.type) ? (field.type[0] == 'u' ? "std::uint32_t" : "std::int32_t")
                                              : field.type;
    // Within the struct, a member called `Item` would hide the type `Item`, so the type is then
    // written with its namespace in front.
    if (field.record) {  // a field may be named like a type
      for (const Field& other : record.fields) {
        if (other.name == type) return wrap(record, field, record.protocol + "::" + type);
      }
    }
    return wrap(record, field, type);
  }

  static std::string wrap(const Record& record, const Field& field, const std::string& type) {
    // In a union each arm is wrapped, numbers apart from the rest. Elsewhere only lists change the
    // type; an optional record stays a plain member, and the field it refers to tells whether it
    // is there.
    if (record.isUnion)
      return (isNumber(field.type) ? "velora::wire::NumberArm<" : "velora::wire::Arm<") + type + ">";
    const bool list = field.form == Field::Form::Counted || field.form == Field::Form::Fixed;
    return list ? "std::vector<" + type + ">" : type;
  }

  // Descriptions

  std::string source(const File& file) {
    std::ostringstream out;
    out << "// Generated from " << file.path << ".\n\n#include \"" << file.path << ".h\"\n";
    // A file without records still gets its source, with nothing but the include.
    if (file.records.empty()) return out.str();
    // offsetof draws this warning for types that do not have standard layout, and the descriptions
    // below use it for every field.
    out << "\n#pragma GCC diagnostic ignored \"-Winvalid-offsetof\"\n\n";
    out << "namespace " << file.protocol
        << " {\n\nusing velora::wire::Field, velora::wire::Form, velora::wire::Kind, velora::wire::Type;\n\n";
    for (const auto& record : file.records) {
      // A record without fields gets no array, as it would have length zero; `{}` takes its place
      // in the description.
      if (!record->fields.empty()) {
        out << "static constexpr Field " << record->name << "_fields[] = {\n";
        for (const Field& field : record->fields) out << "    " << describe(*record, field) << ",\n";
        out << "};\n";
      }
      // `inArray` may have been set by a list in another file, so the choice is right only once
      // all files have been checked.
      out << "constexpr Type " << record->name
          << "_wire = velora::wire::" << (record->inArray ? "describeElement<" : "describeValue<")
          << record->name << ">({\"" << record->protocol << "\", \"" << record->name << "\", "
          << (record->fields.empty() ? "{}" : record->name + "_fields") << ", " << record->base.number << ", "
          << record->current.number << ", " << (record->isUnion ? "true" : "false") << stamps(*record)
          << "});\n";
      // The pointer serves only to pick the overload for the record's type; the parameter has no
      // name and is not read.
      out << "const Type& wireType(const " << record->name << "*) { return " << record->name
          << "_wire; }\n\n";
    }
    out << "}  // namespace " << file.protocol << "\n";
    return out.str();
  }

  std::string stamps(const Record& record) {
    auto offset = [](const std::optional<Value>& at) {
      // A missing offset becomes -1, because 0 is itself an offset.
      return at ? std::to_string(at->number) : std::string("-1");
    };
    // Gives the position of the body among the fields, counted from 0, so the second field gives
    // 1. Without a body the result is -1, whatever the loop found.
    std::size_t body = 0;
    while (body < record.fields.size() && record.fields[body].name != record.body) ++body;
    return ", " + std::to_string(record.indicatorWidth) + ", " + offset(record.indicatorAt) + ", " +
           offset(record.lengthAt) + ", " + offset(record.bodyLengthAt) + ", " +
           std::to_string(record.body.empty() ? -1 : static_cast<int>(body));
  }

  std::string describe(const Record& record, const Field& field) {
    static const std::map<std::string, std::string> kinds = {
        {"u8", "U8"},   {"u16", "U16"}, {"u32", "U32"},   {"i8", "I8"},
        {"i16", "I16"}, {"i32", "I32"}, {"id64", "Id64"}, {"text", "Text"}};
    // Indexed by the number of the form, so the order must be the same as in Field::Form.
    static const char* const forms[] = {"One", "Optional", "Counted", "Fixed"};
    const std::string type = field.record           ? field.record->name + "_wire"
                             : field.type == "id64" ? "velora::wire::id64Type"
                             : field.type == "text" ? "velora::wire::textType"
                                                    : "velora::wire::numberType";
    // Records are told apart before the lookup, since at() throws for a type that is not in the
    // table.
    const std::string kind =
        field.record ? (field.record->isUnion ? "Union" : "Record") : kinds.at(field.type);
    // A list takes the number from the schema, an optional record has at most 1, and anything else
    // gets 0.
    const std::int64_t limit = field.count                           ? field.count->number
                               : field.form == Field::Form::Optional ? 1
                                                                     : 0;
    std::ostringstream out;
    out << "{\"" << field.name << "\", &" << type << ", offsetof(" << record.name << ", "
        << cppName(field.name) << "), ";
    // 0 is also the offset of a first member, so this number alone does not tell whether the field
    // refers to another.
    if (field.refer.empty())
      out << "0, ";
    else
      out << "offsetof(" << record.name << ", " << cppPath(field.refer) << "), ";
    // The values are matched by position, so their order must follow the members of
    // velora::wire::Field.
    out << (field.selector ? field.selector->number : 0) << ", " << limit << ", "
        << (field.room ? field.room->number : 0) << ", " << field.version() << ", Kind::" << kind
        << ", Form::" << forms[static_cast<int>(field.form)] << ", " << (field.secret ? "true" : "false")
        << "}";
    return out.str();
  }

  std::string list() {
    std::ostringstream names, entries;
    // Goes by the order of the protocols and, within each, by name, so the text does not depend on
    // the order of the files.
    for (const std::string& protocol : kProtocols) {
      auto found = schema_.protocols.find(protocol);
      // Without records, the `extern` line would have no name to declare and would not compile.
      if (found == schema_.protocols.end() || found->second.records.empty()) continue;
      names << "namespace " << protocol << " {\nextern const velora::wire::Type ";
      const char* comma = "";
      for (const auto& [name, unused] : found->second.records) {
        names << comma << name << "_wire";
        comma = ",\n    ";
        entries << "    &" << protocol << "::" << name << "_wire,\n";
      }
      names << ";\n}\n";
    }
    return "// Generated: every record and union of the .schema files.\n\n#include \"wire/Record.h\"\n\n" +
           names.str() +
           "\nnamespace velora::wire {\n\nstd::span<const Type* const> types() {\n  static constexpr const "
           "Type* all[] = {\n" +
           entries.str() + "  };\n  return all;\n}\n\n}  // namespace velora::wire\n";
  }

  const Schema& schema_;
  const fs::path folder_;
  std::map<const Record*, const File*> fileOf_;
  // The other files whose structs a file holds directly; arms of unions are not counted.
  std::map<const File*, std::set<const File*>> needs_;
  // The file whose header carries the structs of this one: itself, unless files need one another.
  std::map<const File*, const File*> homeOf_;
};

}  // namespace

// Expects a schema that check() has completed. The folder should hold generated files only, since
// sources and headers named after a schema that is not in the list are removed from it.
void writeCpp(const Schema& schema, const std::string& folder) {
  Writer(schema, folder).run();
}

}  // namespace schemac
