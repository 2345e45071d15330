/*
 * Checks a parsed schema and completes it on the way: values get their numbers, fields are tied to
 * the records they name, missing versions are filled in and records held in lists are marked. The
 * names of all files are gathered by protocol first, so that files may use one another's
 * declarations in any order. Then constants are settled, then records are checked, and last the
 * links between records are walked, which have to be in place by then. A fault does not end the
 * run; it is collected in Problems, which hands them out sorted. The number of edits between two
 * names is computed here as well.
 */
#include <algorithm>
#include <functional>
#include <set>

#include "Schema.h"

namespace schemac {
namespace {

std::vector<std::string> namesOf(const auto& map) {
  std::vector<std::string> names;
  for (const auto& [name, unused] : map) names.push_back(name);
  return names;
}

std::string at(const Place& place) {
  return place.file + ":" + std::to_string(place.line);
}

// Works with a current protocol and a current record: names are looked up in `protocol_`, and the
// field checks read `record_`, so both must be set before the methods that use them are called.
class Checker {
 public:
  Checker(Schema& schema, Problems& problems) : schema_(schema), problems_(problems) {}

  void run() {
    declare();
    for (File& file : schema_.files) {
      protocol_ = &schema_.protocols[file.protocol];
      for (auto& constant : file.constants) settle(*constant);
    }
    for (File& file : schema_.files) {
      protocol_ = &schema_.protocols[file.protocol];
      for (auto& record : file.records) checkRecord(*record);
    }
    // Walks over records only now, because checkType() has set the `record` of fields in every
    // file. It goes through the protocol's names, so a second record of the same name is not
    // walked.
    for (auto& [name, protocol] : schema_.protocols) {
      for (auto& [unused, record] : protocol.records) {
        checkNotInItself(*record);
        checkNotOlder(*record);
      }
    }
  }

 private:
  // The first declaration of a name wins; a later one is reported and stays out of the protocol's
  // maps. The maps hold bare pointers to what the files own, so constants and records must stay
  // where they are afterwards.
  void declare() {
    std::map<std::string, std::map<std::string, Place>>
        seen;  // constants and records share the protocol's names
    auto isNew = [&](const std::string& protocol, const std::string& name, const Place& place) {
      // emplace() leaves an existing entry as it is, so `first` still gives the place of the
      // earlier declaration for the message.
      auto [first, fresh] = seen[protocol].emplace(name, place);
      if (!fresh) {
        problems_.add(place, "`" + name + "` is declared at " + at(first->second) +
                                 " already; remove or rename one of them");
      }
      return fresh;
    };
    for (File& file : schema_.files) {
      Protocol& protocol = schema_.protocols[file.protocol];
      for (auto& constant : file.constants) {
        if (isNew(file.protocol, constant->name, constant->place))
          protocol.constants[constant->name] = constant.get();
      }
      for (auto& record : file.records) {
        if (isNew(file.protocol, record->name, record->place)) protocol.records[record->name] = record.get();
      }
    }
  }

  // Numbers

  void settle(Constant& constant) {
    // Goes depth first through the constants that this one is built on. A constant stays in
    // `settling_` for good, so this test has to come first: without it, the second use of a
    // finished constant would look like a circle. With `A = B` and `B = A`, settling A leads to B
    // and back to A, which is in `settling_` but not yet in `settled_`, and A is reported.
    if (settled_.count(&constant)) return;
    if (!settling_.insert(&constant).second) {
      problems_.add(constant.place, "`" + constant.name + "` is defined by itself; give it a number");
      // Marking it as settled keeps the same circle from being reported again when another
      // constant leads here.
      settled_.insert(&constant);
      return;
    }
    // A constant without a value counts on from the one before it: after 4 comes 5. With neither,
    // it keeps the number it came with.
    if (constant.value) {
      resolve(*constant.value);
      constant.number = constant.value->number;
    } else if (constant.before) {
      // The link is const, but the earlier constant may not have its number yet, so it is settled
      // before it is read.
      settle(const_cast<Constant&>(*constant.before));
      constant.number = constant.before->number + 1;
    }
    // The range spans signed and unsigned 32-bit numbers together, from -2147483648 to 4294967295;
    // the C++ writer picks the type by the number.
    if (constant.number < INT32_MIN || constant.number > UINT32_MAX) {
      problems_.add(constant.place,
                    "`" + constant.name + "` does not fit into 32 bits; give it a smaller number");
    }
    settled_.insert(&constant);
  }

  bool resolve(Value& value) {
    // A value without a name is a plain number and keeps it. When a name is not found, the result
    // is false and the number stays as it was.
    if (value.name.empty()) return true;
    auto found = protocol_->constants.find(value.name);
    if (found == protocol_->constants.end()) {
      problems_.undeclared(
          value.place, "there is no constant `" + value.name + "` in this protocol; declare it with `const " +
                           value.name + " = ...`" + didYouMean(value.name, namesOf(protocol_->constants)));
      return false;
    }
    // Settling on demand lets a constant use one that is declared further down or in another file
    // of the protocol.
    settle(*found->second);
    value.number = found->second->number;
    return true;
  }

  // Records

  void checkRecord(Record& record) {
    // checkVersion(), checkType() and checkRefer() all read this, so it is set before the first
    // field.
    record_ = &record;
    // Both versions need their numbers before the fields are looked at: the base becomes the
    // version of fields that give none, and the current one is their upper limit.
    resolve(record.base);
    resolve(record.current);
    // The rule is 0 <= base <= current <= 65535, so `2..2` is accepted and `3..2` is not.
    if (record.base.number < 0 || record.current.number > 65535 ||
        record.base.number > record.current.number) {
      problems_.add(record.place, "`" + record.name + "` cannot have the versions " +
                                      std::to_string(record.base.number) + ".." +
                                      std::to_string(record.current.number) +
                                      "; write the oldest first, then the current one");
    }
    // The loop goes over pointers so that the numbers are written into the record itself and not
    // into copies.
    for (auto* offset : {&record.indicatorAt, &record.lengthAt, &record.bodyLengthAt}) {
      if (*offset) resolve(**offset);
    }
    std::map<std::string, int> names;
    // Keyed by number and not by spelling, so an arm chosen by `1` and one chosen by a constant
    // that equals 1 collide.
    std::map<std::int64_t, std::string> selectors;
    for (std::size_t i = 0; i < record.fields.size(); ++i) {
      Field& field = record.fields[i];
      if (!names.emplace(field.name, field.place.line).second) {
        problems_.add(field.place, "`" + record.name + "` has a `" + field.name + "` in line " +
                                       std::to_string(names[field.name]) +
                                       " already; rename or remove one of them");
      }
      checkVersion(field);
      // A selector that could not be resolved has been reported by resolve() and takes no part in
      // the comparison.
      if (field.selector && resolve(*field.selector)) {
        auto [other, fresh] = selectors.emplace(field.selector->number, field.name);
        if (!fresh) {
          problems_.add(field.place, "the selector " + std::to_string(field.selector->number) + " chooses `" +
                                         other->second + "` already; each arm needs its own");
        }
      }
      checkType(field, i);
    }
    // Asked after the loop, when `names` is complete, so the body may be any field of the record,
    // the last one too.
    if (!record.body.empty() && !names.count(record.body)) {
      problems_.add(record.place, "`" + record.name + "` has no field `" + record.body +
                                      "` to give the length of" + didYouMean(record.body, namesOf(names)));
    }
  }

  void checkVersion(Field& field) {
    // A field without a version of its own has existed since the record's oldest one. In a record
    // at version 4, a field since 4 passes and one since 5 is reported.
    if (!field.since) field.since = record_->base;
    if (!resolve(*field.since) || field.since->number <= record_->current.number) return;
    problems_.add(field.place, "`" + field.name + "` exists since " + std::to_string(field.since->number) +
                                   ", but `" + record_->name + "` is at version " +
                                   std::to_string(record_->current.number) +
                                   "; correct the version of one of them");
  }

  // Settles what the type is before judging its form. findRecord() links the field to its record
  // as a side effect, and the later tests depend on that link; a field of unknown type leaves
  // early, since nothing more can be said about it.
  void checkType(Field& field, std::size_t index) {
    if (field.count && resolve(*field.count) && field.count->number < 0) {
      problems_.add(field.place, "a list cannot have " + std::to_string(field.count->number) +
                                     " elements; write a number from 0 on");
    }
    const bool isText = field.type == "text", isId = field.type == "id64";
    if (isText) {
      if (!field.room) {
        problems_.add(field.place, "a text needs its size, the closing zero included; write `text(32)`");
      } else if (resolve(*field.room) && field.room->number < 1) {
        problems_.add(field.place, "a text needs room for its closing zero; write `text(1)` or more");
      }
    } else if (!isNumber(field.type) && !isId && !findRecord(field)) {
      return;
    }
    const bool isUnion = field.record && field.record->isUnion;
    // An arm is a single value. The test on the form turns away optional arms together with lists,
    // and no arm gets as far as the checks below.
    if (record_->isUnion) {
      if (isUnion) {
        problems_.add(field.place, "an arm cannot be a union; put `" + field.type +
                                       "` and its selector into a record of their own");
      } else if (field.form != Field::Form::One) {
        problems_.add(field.place, "an arm cannot be a list; put it into a record of its own");
      }
      return;
    }
    // `refer` has a meaning for each form: it selects a union's arm, tells whether an optional
    // record is there, or counts a list. Unions are handled before the forms, because their
    // selector may be a signed number while the other two must be unsigned.
    if (field.form == Field::Form::One && !isUnion && !field.refer.empty()) {
      problems_.add(field.place, "`" + field.type + "` is no union and needs no selector; write `" +
                                     field.name + " " + field.type + "`");
    } else if (isUnion && field.form != Field::Form::One) {
      problems_.add(field.place, "a list cannot hold unions; put `" + field.type +
                                     "` and its selector into a record of their own");
    } else if (isUnion && field.refer.empty()) {
      problems_.add(field.place, "`" + field.type +
                                     "` is a union; name the earlier field that selects its arm, as in `" +
                                     field.type + "(type)`");
    } else if (isUnion) {
      checkRefer(field, index, "selects the arm of", true);
    } else if (field.form == Field::Form::Optional) {
      // The reference is checked after this message too, so that both faults show up in one run.
      if (!field.record)
        problems_.add(field.place, "only a record can be optional; put the field into a record of its own");
      checkRefer(field, index, "tells whether there is", false);
    } else if (field.form == Field::Form::Counted) {
      checkRefer(field, index, "counts", false);
    }
    if (field.form == Field::Form::Fixed || field.form == Field::Form::Counted) {
      // `id64` begins with an i as well, as may a record's name, so isNumber() is asked too. The
      // hint keeps the width: `i16` becomes `u16`.
      if (field.type[0] == 'i' && isNumber(field.type)) {
        problems_.add(field.place, "a list cannot hold `" + field.type + "`; write u" + field.type.substr(1));
      }
      // The mark is on the record itself, so one list anywhere is enough to set it for all uses.
      // The C++ writer reads it, so every file must have been checked before anything is written.
      if (field.record) field.record->inArray = true;
    }
  }

  bool findRecord(Field& field) {
    // Declared records come first, so a record that is called `string` is found and never taken
    // for a slip.
    auto found = protocol_->records.find(field.type);
    if (found != protocol_->records.end()) {
      field.record = found->second;
      return true;
    }
    // Type names that are usual in other languages, with what to write here instead. These get a
    // definite answer rather than a guess by likeness.
    static const std::map<std::string, std::string> elsewhere = {
        {"uint8", "u8"},  {"uint16", "u16"}, {"uint32", "u32"},      {"int8", "i8"},
        {"int16", "i16"}, {"int32", "i32"},  {"string", "text(32)"}, {"uint64", "id64"},
        {"u64", "id64"},  {"bool", "u8"},    {"UInt64", "id64"}};
    if (auto known = elsewhere.find(field.type); known != elsewhere.end()) {
      problems_.add(field.place, "`" + field.type + "` is no type; write `" + known->second + "`");
      return false;
    }
    // A similar record is suggested first; the built-in types are tried only when no record comes
    // close.
    std::string hint = didYouMean(field.type, namesOf(protocol_->records));
    if (hint.empty())
      hint = didYouMean(field.type,
                        std::vector<std::string>{"u8", "u16", "u32", "i8", "i16", "i32", "id64", "text"});
    problems_.undeclared(field.place, "there is no record `" + field.type + "` in " + record_->protocol +
                                          "; declare it" + hint);
    return false;
  }

  /// The field that counts or selects: declared earlier, and an integer. `record_` may hold it within a
  /// record.
  void checkRefer(const Field& field, std::size_t index, const std::string& role, bool selects) {
    // Follows the path one step at a time. For `head.size` in the field at index 3, `head` must be
    // one of the fields 0 to 2; then the search moves into the record of `head`, where each field
    // counts as read, because that whole record came before.
    const Record* record = record_;
    std::size_t end = index;  // only fields before this one have been read when it is their turn
    std::string path = field.refer, step;
    for (;;) {
      std::size_t dot = path.find('.');
      step = path.substr(0, dot);
      // Searches all fields and not just the earlier ones, so that a field that exists but comes
      // too late gets the advice to move it up.
      std::size_t found = 0;
      while (found < record->fields.size() && record->fields[found].name != step) ++found;
      if (found == record->fields.size()) {
        // Only fields that would be allowed are offered as a hint.
        std::vector<std::string> names;
        for (std::size_t i = 0; i < std::min(end, record->fields.size()); ++i)
          names.push_back(record->fields[i].name);
        problems_.add(field.place, "`" + record->name + "` has no field `" + step + "`, which " + role +
                                       " `" + field.name + "`; name an earlier field" +
                                       didYouMean(step, names));
        return;
      }
      if (found >= end) {
        problems_.add(field.place,
                      "`" + step + "` " + role + " `" + field.name + "` and must come before it; move it up");
        return;
      }
      const Field& refer = record->fields[found];
      // The last step must be a single number. A count or a presence must also be unsigned, while
      // a selector may be i8, i16 or i32.
      if (dot == std::string::npos) {
        bool fits =
            refer.form == Field::Form::One && isNumber(refer.type) && (selects || refer.type[0] == 'u');
        if (!fits) {
          problems_.add(field.place, "`" + step + "` " + role + " `" + field.name + "` and must be " +
                                         (selects ? "a number" : "u8, u16 or u32") + "; correct its type");
        }
        return;
      }
      // A step in the middle must be one plain record: a list, an optional record or a union has
      // no fixed member to go on to.
      if (!refer.record || refer.record->isUnion || refer.form != Field::Form::One) {
        if (isNumber(refer.type) || refer.type == "text" || refer.type == "id64" || refer.record) {
          problems_.add(field.place, "`" + step + "` is no record and holds no `" + path.substr(dot + 1) +
                                         "`; correct the path");
        }
        return;
      }
      record = refer.record;
      end = record->fields.size();
      path = path.substr(dot + 1);
    }
  }

  // Every record on a circle is reported for itself: if A holds B and B holds A, there are two
  // problems. Lists, optional records and arms count like any other field.
  void checkNotInItself(const Record& start) {
    std::set<const Record*> seen;
    std::function<bool(const Record&)> leadsBack = [&](const Record& record) {
      for (const Field& field : record.fields) {
        if (!field.record) continue;
        if (field.record == &start) return true;
        // `seen` ends the walk on circles that do not pass through `start`; without it, a record
        // that leads to such a circle would recurse without end.
        if (seen.insert(field.record).second && leadsBack(*field.record)) return true;
      }
      return false;
    };
    if (leadsBack(start)) {
      problems_.add(start.place, "`" + start.name +
                                     "` contains itself; a record's depth must be known, take one step out");
    }
  }

  /// What a record holds is sent at no higher version than its own, so that newer members would never travel.
  void checkNotOlder(const Record& record) {
    for (const Field& field : record.fields) {
      if (!field.record) continue;
      // Starts empty for each field, so that two fields of the same type are both judged. A record
      // at version 3 that holds one with a member since 5 gets 5 here and is reported.
      std::set<const Record*> seen;
      const std::int64_t newest = newestIn(*field.record, seen);
      if (newest <= record.current.number) continue;
      problems_.add(field.place, "`" + field.type + "` holds what exists since " + std::to_string(newest) +
                                     ", but `" + record.name + "` is at version " +
                                     std::to_string(record.current.number) +
                                     " and would never send it; raise that one");
    }
  }
  static std::int64_t newestIn(const Record& record, std::set<const Record*>& seen) {
    std::int64_t newest = 0;
    // A record met before adds 0, which loses nothing, since its versions are already part of the
    // same maximum; it also ends the walk on circles.
    if (!seen.insert(&record).second) return newest;
    for (const Field& field : record.fields) {
      if (!field.since || field.version() > record.current.number) continue;  // checkVersion() tells of it
      newest = std::max(newest, field.version());
      if (field.record) newest = std::max(newest, newestIn(*field.record, seen));
    }
    return newest;
  }

  Schema& schema_;
  Problems& problems_;
  Protocol* protocol_ = nullptr;
  Record* record_ = nullptr;
  std::set<const Constant*> settling_, settled_;
};

}  // namespace

std::vector<Problem> Problems::sorted() const {
  std::vector<Problem> sorted = all_;
  // Problems with undeclared names come after all others, then file and line decide. The sort is
  // stable, so problems of one line stay in the order in which they were found.
  std::stable_sort(sorted.begin(), sorted.end(), [](const Problem& a, const Problem& b) {
    return std::tie(a.undeclared, a.place.file, a.place.line) <
           std::tie(b.undeclared, b.place.file, b.place.line);
  });
  return sorted;
}

// Counts the fewest insertions, removals and replacements that turn `a` into `b`, with one row
// instead of a table. After i characters of `a`, row[j] is the distance to the first j characters
// of `b`. From `u8` to `i8` the row goes from 0 1 2 over 1 1 2 to 2 2 1, so the distance is 1.
std::size_t distance(const std::string& a, const std::string& b) {
  std::vector<std::size_t> row(b.size() + 1);
  for (std::size_t j = 0; j <= b.size(); ++j) row[j] = j;
  for (std::size_t i = 1; i <= a.size(); ++i) {
    // `corner` keeps the value up and to the left, which the row has already overwritten by the
    // time it is needed.
    std::size_t corner = row[0];
    row[0] = i;
    for (std::size_t j = 1; j <= b.size(); ++j) {
      std::size_t change = corner + (a[i - 1] != b[j - 1]);
      corner = row[j];
      row[j] = std::min({row[j] + 1, row[j - 1] + 1, change});
    }
  }
  return row[b.size()];
}

// Changes the schema as well as judging it, so it has to run before the schema is written as C++.
void check(Schema& schema, Problems& problems) {
  Checker(schema, problems).run();
}

}  // namespace schemac
