// The layout compiler: checks every layout against the components' properties and writes its class.
//
//   layoutc SOURCE_FOLDER OUTPUT_FOLDER LAYOUT.xml...
//
// src/features/wine/tiaojiu.xml becomes features/wine/tiaojiuUI.h and .cpp in the output folder. Layout paths
// are relative to the source folder. Whatever is wrong is named with its file and line, and nothing is
// written then.
//
// The looks that layouts name (look="price") stand in ui/looks.xml of the source folder.

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <pugixml.hpp>
#include <regex>
#include <set>
#include <sstream>

#include "ui/trelis/StringUtils.h"
#include "ui/trelis/Tags.h"

namespace {

namespace fs = std::filesystem;
using velora::trelis::Property;
using velora::trelis::StringUtils;
using velora::trelis::Tag;
using velora::trelis::Value;

// A file that cannot be opened reads as empty. In open() that ends as a parse error, so a missing
// layout is still reported.
std::string read(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

/// Leaves a file alone that says the same already, so that nothing is compiled again.
void write(const fs::path& path, const std::string& content) {
  // Existence is asked first because a missing file reads like an empty one, and empty content
  // would then never be written.
  if (fs::exists(path) && read(path) == content) return;
  fs::create_directories(path.parent_path());
  std::ofstream(path, std::ios::binary) << content;
}

/// The name nearest to a misspelt one, or none that is near.
std::string nearest(std::string_view wrong, const std::vector<std::string_view>& names) {
  // Counts the letters to change, add or drop to turn a into b, regardless of case. "widht" is 2
  // away from "width", since a swap costs two changes.
  const auto distance = [](std::string_view a, std::string_view b) {
    // One row of the usual table is enough: row[j] is the distance from the letters of a used so
    // far to the first j letters of b.
    std::vector<std::size_t> row(b.size() + 1);
    for (std::size_t j = 0; j <= b.size(); ++j) row[j] = j;
    for (std::size_t i = 1; i <= a.size(); ++i) {
      // The corner is the value up and to the left, which the row itself no longer holds once it
      // is overwritten. Reaching an empty b from i letters takes i removals.
      std::size_t corner = std::exchange(row[0], i);
      for (std::size_t j = 1; j <= b.size(); ++j) {
        const std::size_t changed = corner + (std::tolower(a[i - 1]) != std::tolower(b[j - 1]));
        corner = row[j];
        // The smallest of changing or keeping the letter, dropping one of a, and adding one of b.
        // Here row[j] is still the value of the previous round and row[j - 1] already that of this
        // one.
        row[j] = std::min({changed, row[j] + 1, row[j - 1] + 1});
      }
    }
    return row.back();
  };
  std::string_view best;
  // Names three or more edits away are not offered. Among equally near ones the first wins, as a
  // later one has to be strictly nearer.
  std::size_t least = 3;
  for (std::string_view name : names) {
    if (const std::size_t d = distance(wrong, name); d < least) {
      least = d;
      best = name;
    }
  }
  // The hint starts with its own separator and is empty when nothing is near, so callers can
  // append it unasked.
  return best.empty() ? "" : "; did you mean \"" + std::string(best) + "\"?";
}

// The name must not be empty, since its first character is read at once; visit() asks for that
// before. Where char is signed, c < 0 lets the bytes of letters outside ASCII pass.
bool isIdentifier(std::string_view name) {
  const auto letter = [](char c) { return c == '_' || std::isalnum(static_cast<unsigned char>(c)) || c < 0; };
  return !std::isdigit(static_cast<unsigned char>(name[0])) && std::all_of(name.begin(), name.end(), letter);
}

// Every layout has to be added before the single call of run(), because layouts may use each other
// as tags. Each one is parsed, checked and turned into text that is kept in written_. Mistakes are
// printed and remembered in failed_ without stopping, so one run shows as many as it can, and
// files are written at the very end if there were none.
class Compiler {
 public:
  Compiler(fs::path source, fs::path output) : source_(std::move(source)), output_(std::move(output)) {}

  // Layouts are known by their file name without folder and ending, because the class and the tag
  // are named after it. The same file name in two folders is therefore a mistake, and the first
  // one stays.
  void add(const std::string& path) {
    const std::string name = fs::path(path).stem();
    if (layouts_.emplace(name, path).second) return;
    complain((source_ / path).string() + ":1", "there is another layout of this name: " + layouts_[name]);
  }

  // Looks come first because compile() puts them into the elements. The search for circles comes
  // after all compiling, when uses_ is complete.
  bool run() {
    readLooks();
    for (const auto& [name, path] : layouts_) compile(name, path);
    checkNames();
    for (const auto& [name, uses] : uses_) {
      for (const Use& use : uses) {
        // Each use gets its own empty set. If a holds b and b holds a, both uses are reported.
        // holds() may add entries to uses_ during this loop, which a std::map allows without
        // harming its iterators.
        if (std::set<std::string> seen; holds(use.layout, name, seen))
          complain(use.where, "\"" + name + "\" would hold itself without end");
      }
    }
    if (!failed_) {
      // The list includes the header of every layout, so it joins only when all of them were good.
      written_["ui/AllLayouts.cpp"] = list();
      for (const auto& [path, content] : written_) write(output_ / path, content);
    }
    return !failed_;
  }

 private:
  struct Member {
    std::string type, name;
  };
  /// Of one layout in another.
  struct Use {
    std::string layout, where;
  };
  using Looks = std::map<std::string, pugi::xml_node>;  // by name

  // Only records the mistake; the caller decides whether to go on. A duplicate found by add() also
  // keeps run() from writing.
  void complain(const std::string& where, const std::string& message) {
    std::cerr << where << ": " << message << "\n";
    failed_ = true;
  }
  /// File and line of a place in the present layout.
  std::string where(std::ptrdiff_t offset) const {
    const auto end = text_.begin() + std::clamp<std::ptrdiff_t>(offset, 0, text_.size());
    return (source_ / path_).string() + ":" + std::to_string(1 + std::count(text_.begin(), end, '\n'));
  }
  void error(std::ptrdiff_t offset, const std::string& message) { complain(where(offset), message); }

  /// Whether `layout` is `wanted` or holds it, at any depth.
  bool holds(const std::string& layout, const std::string& wanted, std::set<std::string>& seen) {
    // This comes before the look into seen, so a layout that uses itself directly is found at
    // once.
    if (layout == wanted) return true;
    // A layout seen before is not searched again. Without this, a circle that leaves out the
    // wanted layout would never end.
    if (!seen.insert(layout).second) return false;
    // A layout without uses gets an empty entry here. The reference stays valid through the
    // recursion, since entries of a std::map do not move.
    const std::vector<Use>& uses = uses_[layout];
    return std::any_of(uses.begin(), uses.end(),
                       [&](const Use& use) { return holds(use.layout, wanted, seen); });
  }

  /// The root of a file, which is the present one from now on; none when the file is no XML.
  pugi::xml_node open(const std::string& path, pugi::xml_document& document) {
    // where() reads path_ and text_, so they are set before parsing; even a syntax error can then
    // be placed.
    path_ = path;
    text_ = read(source_ / path);
    // The parser works on a copy of its own, so text_ keeps the file as it is and offsets into it
    // stay right.
    const auto parsed = document.load_buffer(text_.data(), text_.size());
    if (!parsed) error(parsed.offset, parsed.description());
    return parsed ? document.document_element() : pugi::xml_node();
  }

  void readLooks() {
    // A source folder without looks is fine; a layout that names one is then reported by dress().
    if (!fs::exists(source_ / kLooks)) return;
    // The elements are handles into lookDocument_, a member, and so outlast this loop. If the file
    // cannot be parsed the root is empty and nothing is visited.
    for (const pugi::xml_node& element : open(kLooks, lookDocument_).children()) {
      const std::string tag = element.name(), look = element.attribute("look").value();
      const std::ptrdiff_t at = element.offset_debug();
      if (const Tag* known = velora::trelis::findTag(tag)) {
        check(element, known->properties());
        if (look.empty()) error(at, "a look needs its name: look=\"...\"");
        // Looks are kept per component, so two components may each have a "price". For a repeated
        // one the first definition stays.
        if (!looks_[tag].emplace(look, element).second) error(at, tag + " has another look \"" + look + "\"");
      } else {
        error(at, "no component is called \"" + tag + "\"");
      }
    }
  }

  /// Gives an element what its look stands for, except the attributes that it has itself.
  void dress(pugi::xml_node element) {
    // Has to run after check(), which finds attributes by their place in the layout's text; those
    // copied from a look do not stand there.
    const std::string tag = element.name(), name = element.attribute("look").value();
    if (!element.attribute("look")) return;
    const Looks& looks = looks_[tag];
    const auto look = looks.find(name);
    if (look == looks.end()) return error(placeOf(element, "look"), noLook(tag, name));
    // The name has done its work once the attributes are copied, and so does not reach the text
    // that emit() prints.
    element.remove_attribute("look");
    // Goes backwards because each copy is put in front. A look with a and b on an element with c
    // gives a, b, c. An attribute that the element has itself is skipped.
    for (auto shared = look->second.last_attribute(); shared; shared = shared.previous_attribute()) {
      if (std::string_view(shared.name()) != "look" && !element.attribute(shared.name()))
        element.prepend_copy(shared);
    }
  }
  std::string noLook(const std::string& tag, const std::string& name) {
    std::string message = tag + " has no look \"" + name + "\"";
    std::vector<std::string_view> names;
    for (const auto& [look, element] : looks_[tag]) names.push_back(look);
    // A near name of the same component is the better guess. Failing that, the message names a
    // component that has a look of exactly this name.
    if (const std::string meant = nearest(name, names); !meant.empty()) return message + meant;
    for (const auto& [other, looks] : looks_) {
      if (looks.contains(name)) return message + "; " + other + " has";
    }
    return message;
  }

  /// A layout is named like the class that derives from it, so that each leads to the other.
  void checkNames() {
    // The headers are searched as text and not parsed, so a class is found only when it is written
    // with exactly these spaces.
    constexpr std::string_view kDerives = " : public ";
    const auto isPart = [](char c) { return c == '_' || std::isalnum(static_cast<unsigned char>(c)); };
    std::map<std::string, std::set<std::string>> classes;  // by the layout that they derive from
    // An empty path cannot be iterated, so it stands for the current folder.
    for (const auto& entry : fs::recursive_directory_iterator(source_.empty() ? "." : source_)) {
      if (entry.path().extension() != ".h") continue;
      const std::string text = read(entry.path());
      for (auto at = text.find(kDerives); at != std::string::npos; at = text.find(kDerives, at + 1)) {
        const auto base = text.begin() + static_cast<std::ptrdiff_t>(at + kDerives.size());
        // The base ends at the first character that cannot be part of a name: "trelis::Box" gives
        // "trelis", which lacks the ending UI and is passed over.
        const std::string layout(base, std::find_if_not(base, text.end(), isPart));
        // A reverse iterator whose first character is the one just before " : public ", the last
        // of the class name.
        const auto end = text.rend() - static_cast<std::ptrdiff_t>(at);
        if (!layout.ends_with("UI")) continue;
        // Walks back to the start of the class name; base() turns both ends into forward
        // iterators. "class Wine : public tiaojiuUI" files Wine under tiaojiu.
        const std::string name(std::find_if_not(end, text.rend(), isPart).base(), end.base());
        classes[layout.substr(0, layout.size() - 2)].insert(name);
      }
    }
    for (const auto& [layout, derived] : classes) {
      const auto known = layouts_.find(layout);
      // One class with the layout's name is enough, however many others derive from it. Layouts
      // not given to this run are passed over.
      if (known == layouts_.end() || derived.contains(layout)) continue;
      const std::string& name = *derived.begin();
      complain((source_ / known->second).string() + ":1",
               "this is the layout of the class " + name + "; name it " + name + ".xml");
    }
  }

  void compile(const std::string& name, const std::string& path) {
    // These three belong to one layout; leftovers would end up in the next class. path_ and text_
    // are replaced by open().
    members_.clear();
    custom_.clear();
    headers_.clear();
    pugi::xml_document document;
    const pugi::xml_node root = open(path, document);
    // open() has already reported why there is no root.
    if (!root) return;
    const auto roots = velora::trelis::roots();
    const auto base =
        std::find_if(roots.begin(), roots.end(), [&](const Tag& t) { return t.name == root.name(); });
    if (base == roots.end()) {
      std::string known;
      for (const Tag& tag : roots) known += (known.empty() ? "" : ", ") + std::string(tag.name);
      return error(root.offset_debug(),
                   "a layout cannot be a \"" + std::string(root.name()) + "\"; it is one of " + known);
    }
    // Checked first and dressed second, for the root as for the elements below it.
    check(root, base->properties());
    dress(root);
    for (const pugi::xml_node& child : root.children()) visit(child, name);
    // Also reached after mistakes; the text is then made but not written, as run() looks at
    // failed_.
    emit(name, *base, root);
  }

  /// Where an element has an attribute, which may be lines below its tag.
  std::ptrdiff_t placeOf(const pugi::xml_node& element, const std::string& attribute) const {
    std::size_t at = element.offset_debug();
    do {
      // The name must follow white space, or letters within other words would match. Looking for x
      // in <Box max="1" x="2">, it passes the x of Box and that of max and stops at the third.
      at = text_.find(attribute, at + 1);
    } while (at != std::string::npos && !std::isspace(static_cast<unsigned char>(text_[at - 1])));
    return at == std::string::npos ? element.offset_debug() : static_cast<std::ptrdiff_t>(at);
  }

  void check(const pugi::xml_node& element, const velora::trelis::Properties& properties) {
    for (const pugi::xml_attribute& attribute : element.attributes()) {
      const std::string name = attribute.name(), value = attribute.value();
      // These two speak to this compiler, so no component needs to have them as properties.
      if (name == "var" || name == "look") continue;
      const Property* property = properties.find(name);
      const std::ptrdiff_t at = placeOf(element, name);
      if (!property) {
        error(at, std::string(element.name()) + " has no property \"" + name + "\"" +
                      nearest(name, properties.names()));
      } else if (const std::string wrong = whatIsWrong(*property, value); !wrong.empty()) {
        error(at, name + "=\"" + value + "\" " + wrong);
      }
    }
  }

  // Gives the end of a message that begins with the attribute and its value, or nothing when the
  // value is right.
  static std::string whatIsWrong(const Property& property, const std::string& value) {
    // Value marks text that is no number with NaN.
    const auto isNumber = [](const std::string& text) { return !std::isnan(Value(text).number()); };
    switch (property.kind) {
      case Property::Kind::Any:
        return "";
      case Property::Kind::YesOrNo:
        return value == "true" || value == "false" ? "" : "must be \"true\" or \"false\"";
      case Property::Kind::Number:
        return isNumber(value) ? "" : "is no number";
      case Property::Kind::Numbers: {
        const auto fields = StringUtils::split(value);
        const bool right = std::all_of(fields.begin(), fields.end(), isNumber);
        return right ? "" : "must be numbers with commas between them";
      }
      case Property::Kind::Word: {
        if (std::find(property.words.begin(), property.words.end(), value) != property.words.end()) return "";
        std::string known;
        for (std::string_view word : property.words) known += (known.empty() ? "" : ", ") + std::string(word);
        return "must be one of " + known;
      }
      case Property::Kind::Sides: {
        // Any sequence of these marks passes, in any order, repeated or empty: "LT" and "L,HM" do,
        // a lone "H" does not. The pattern is static so that it is built once.
        static const std::regex sides("(HM|VM|[LRTB]|,)*");
        return std::regex_match(value, sides) ? "" : "must be made of L, R, T, B, HM and VM";
      }
    }
    return "";
  }

  /// A list's cells are copies of one child.
  void checkList(const pugi::xml_node& list) {
    // FlingList itself wants "frender"; List and tags that merely end in FlingList want "render".
    const std::string tag = list.name(), cell = tag == "FlingList" ? "frender" : "render";
    if (tag != "List" && !tag.ends_with("FlingList")) return;
    bool any = false;
    for (const pugi::xml_node& child : list.children()) {
      const std::string name = child.attribute("name").value();
      const bool isCell = name == "render" || name == "frender";
      // A cell with the wrong one of the two names still counts as content, so that the list gets
      // one complaint and not two.
      any = any || isCell || name.starts_with("item");
      if (isCell && name != cell)
        error(child.offset_debug(), "the cell of a " + tag + " has the name \"" + cell + "\"");
      // The list is dressed by now, so repeatX and repeatY may also come from its look.
      if (name == cell && !(list.attribute("repeatX") && list.attribute("repeatY")))
        error(list.offset_debug(), tag + " needs repeatX and repeatY to have cells");
    }
    // One with a var may get its cells from code.
    if (!any && !list.attribute("var"))
      error(list.offset_debug(), tag + " shows nothing without a child named \"" + cell + "\"");
  }

  // Handles an element before its children, so members_ follows the order of the layout. The name
  // in `in` is the layout being compiled and stays the same all the way down.
  void visit(const pugi::xml_node& element, const std::string& in) {
    if (element.type() != pugi::node_element) {
      // The text may start with line breaks. Skipping them names the line where the first visible
      // character stands.
      return error(text_.find_first_not_of(" \t\r\n", element.offset_debug()),
                   "text between the tags shows nowhere; a Label has a property \"text\"");
    }
    const std::string tag = element.name();
    std::string type;
    // Components are looked up first, so a layout with the name of a component is not reached by
    // its tag.
    if (const Tag* known = velora::trelis::findTag(tag)) {
      check(element, known->properties());
      type = "trelis::" + tag;
      headers_.insert("ui/trelis/" + std::string(known->header));
    } else if (const auto layout = layouts_.find(tag); layout != layouts_.end()) {
      check(element, baseOf(layout->second));
      type = tag + "UI";
      custom_.insert(tag);
      // The place is turned into text now, because path_ and text_ will belong to another layout
      // by the time circles are reported.
      uses_[in].push_back({tag, where(element.offset_debug())});
      headers_.insert(headerOf(layout->second));
    } else {
      std::vector<std::string_view> names;
      for (const Tag& t : velora::trelis::tags()) names.push_back(t.name);
      for (const auto& [name, path] : layouts_) names.push_back(name);
      error(element.offset_debug(),
            "no component and no layout is called \"" + tag + "\"" + nearest(tag, names));
      // Without a type there is nothing to check the element against, and its children are not
      // visited either.
      return;
    }
    dress(element);
    checkList(element);
    if (const std::string var = element.attribute("var").value(); !var.empty()) {
      // Each var becomes a member of the class, so one name can occur only once in a layout, at
      // whatever depth.
      const bool again =
          std::any_of(members_.begin(), members_.end(), [&](const Member& m) { return m.name == var; });
      if (again) error(element.offset_debug(), "there is another var \"" + var + "\" in this layout");
      if (!isIdentifier(var))
        error(element.offset_debug(), "var=\"" + var + "\" cannot be the name of a member");
      members_.push_back({type, var});
    }
    for (const pugi::xml_node& child : element.children()) visit(child, in);
  }

  /// The properties of another layout's root.
  const velora::trelis::Properties& baseOf(const std::string& path) {
    // A document of its own instead of open(), which would replace path_ and text_ while the outer
    // layout still needs them for its messages.
    pugi::xml_document document;
    document.load_file((source_ / path).c_str());
    for (const Tag& tag : velora::trelis::roots()) {
      if (tag.name == document.document_element().name()) return tag.properties();
    }
    return velora::trelis::roots()[0].properties();  // its own compilation names what is wrong
  }

  // "features/wine/tiaojiu.xml" gives "features/wine/tiaojiuUI.h". The path stays relative, so it
  // serves both for includes and below the output folder.
  static std::string headerOf(const std::string& path) {
    return (fs::path(path).parent_path() / (fs::path(path).stem().string() + "UI.h")).string();
  }

  void emit(const std::string& name, const Tag& base, const pugi::xml_node& root) {
    const std::string className = name + "UI";
    std::ostringstream header;
    header << "// Made from " << path_ << ". Change that one.\n#pragma once\n\n";
    // The base's header joins those that visit() collected; the set drops repeats and keeps the
    // order the same from run to run.
    headers_.insert("ui/trelis/" + std::string(base.header));
    for (const std::string& include : headers_) header << "#include \"" << include << "\"\n";
    header << "\nnamespace velora {\n\nclass " << className << " : public trelis::" << base.name
           << " {\n public:\n";
    for (const Member& member : members_) header << "  Ref<" << member.type << "> " << member.name << ";\n";
    header << "\n protected:\n  void createChildren() override;\n"
           << "  void bind(std::string_view var, const Ref<trelis::Component>& component) override;\n};\n\n} "
              " // namespace velora\n";

    std::ostringstream xml;
    // Printed from the dressed tree, so the class carries the attributes of its looks and does not
    // need looks.xml when it runs.
    root.print(xml, "", pugi::format_raw | pugi::format_no_declaration);
    std::ostringstream source;
    source << "// Made from " << path_ << ". Change that one.\n#include \"" << headerOf(path_) << "\"\n\n"
           << "namespace velora {\n\nvoid " << className << "::createChildren() {\n"
           << "  static const trelis::Layout layout{\"" << name << "\", R\"xml(" << xml.str() << ")xml\", {";
    // Tags that are other layouts are listed with their classes, each once however often it is
    // used.
    for (const std::string& tag : custom_) {
      source << "{\"" << tag << "\", trelis::componentClass<" << tag << "UI>()}, ";
    }
    // The base creates its own children first, and then the view is built from the layout.
    source << "}};\n  trelis::" << base.name << "::createChildren();\n  createView(layout);\n}\n\n"
           << "void " << className
           << "::bind(std::string_view var, const Ref<trelis::Component>& component) {\n";
    for (const Member& member : members_) {
      source << "  if (var == \"" << member.name << "\") " << member.name << " = component.as<" << member.type
             << ">();\n";
    }
    // A layout without any var leaves both parameters unused, and the casts keep the compiler from
    // warning.
    source << (members_.empty() ? "  (void)var, (void)component;\n" : "") << "}\n\n}  // namespace velora\n";

    // Cuts off ".h", so that "features/wine/tiaojiuUI" can take either ending.
    const std::string stem = headerOf(path_).substr(0, headerOf(path_).size() - 2);
    written_[stem + ".h"] = header.str();
    written_[stem + ".cpp"] = source.str();
  }

  /// The table of all classes.
  std::string list() const {
    // Includes and table rows grow side by side in one loop, and both follow the names in sorted
    // order.
    std::ostringstream includes, table;
    for (const auto& [name, path] : layouts_) {
      includes << "#include \"" << headerOf(path) << "\"\n";
      table << "      {\"" << name << "\", [] { return Ref<Component>(velora::make<" << name
            << "UI>()); }},\n";
    }
    return "// The list of all layouts.\n#include \"ui/trelis/AllLayouts.h\"\n\n" + includes.str() +
           "\nnamespace velora::trelis {\n\nstd::span<const LayoutClass> allLayouts() {\n  static const "
           "LayoutClass all[] = {\n" +
           table.str() + "  };\n  return all;\n}\n\n}  // namespace velora::trelis\n";
  }

  static constexpr const char* kLooks = "ui/looks.xml";

  fs::path source_, output_;
  // Owns the elements that looks_ points into, so it has to live as long as they are used.
  pugi::xml_document lookDocument_;
  std::map<std::string, Looks> looks_;          // by the component that they are for
  std::map<std::string, std::string> layouts_;  // name to path
  // Path below the output folder to content; held back here until the whole run has succeeded.
  std::map<std::string, std::string> written_;
  std::map<std::string, std::vector<Use>> uses_;  // by the layout that holds them
  // The file being worked on, as messages name it. Offsets make sense only for elements of this
  // very text.
  std::string path_, text_;
  std::vector<Member> members_;
  std::set<std::string> custom_, headers_;
  // Set by complain() and never taken back.
  bool failed_ = false;
};

}  // namespace

// Ends with 2 for wrong use, 1 for mistakes in the layouts and 0 when everything was written.
// Giving no layouts at all is allowed.
int main(int count, char** arguments) {
  if (count < 3) {
    std::cerr << "usage: layoutc SOURCE_FOLDER OUTPUT_FOLDER LAYOUT.xml...\n";
    return 2;
  }
  Compiler compiler(arguments[1], arguments[2]);
  for (int i = 3; i < count; ++i) compiler.add(arguments[i]);
  return compiler.run() ? 0 : 1;
}
