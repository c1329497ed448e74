#include "database/names.h"

#include "base/keywords.h"
#include "base/messages.h"
#include "database/integer_lists.h"
#include "database/searches.h"

namespace korvelt {

namespace {

constexpr int textLength = 32, typeLength = 16;

constinit const struct : TableDefinition {
  Field<std::string> text{*this, "NAM", kind::text(textLength), "Name in input case"};
  Field<std::string> upperText{*this, "UNM", kind::textKey(textLength, 1000),
                               "Name key field (upper case)"};
  Field<std::string> type{*this, "TYP", kind::textKey(typeLength, 1000),
                          "Type key field (upper case)"};
  Field<int> owner{*this, "OWN", kind::integerKey(1000),
                   "Record number of the owner of the name (key)"};
} names{{"NAM", "Generic Name/Type table"}};

bool isName(int record) { return names.exists() && DSRECX(record, names); }

// What a text or a type is compared with.
class Pattern {
 public:
  explicit Pattern(std::string_view text)
      : text_(trimEnd(text)), all_(text_.empty() || text_ == "*"), wild_(CsHasWild(text_)) {}

  bool isExact() const { return !all_ && !wild_; }
  const std::string& text() const { return text_; }
  bool matches(const std::string& text) const {
    return all_ || (wild_ ? CsWildMatch(text_, text, Case::Exact) : text_ == text);
  }
  bool operator==(const Pattern&) const = default;

 private:
  std::string text_;
  bool all_, wild_;
};

// Goes through the names that match, along the key that leads to them soonest.
class Search {
 public:
  Search(std::string_view text, std::string_view type)
      : text_(CsUpper(text.substr(0, textLength))), type_(type.substr(0, typeLength)) {}

  int first() {
    position_ = 1;
    const Pattern& known = text_.isExact() ? text_ : type_;
    if (!names.exists() || (known.isExact() && DSKEYC(key(), known.text(), &position_) == noRecord))
      return current_ = noRecord;
    --position_;
    return next();
  }

  int next() {
    std::string text, type;
    while (++position_ <= DSNREC(names)) {
      const int name = DSADIX(key(), position_);
      get(name, names.upperText, text, names.type, type);
      const bool textMatches = text_.matches(text), typeMatches = type_.matches(type);
      if (textMatches && typeMatches) return current_ = name;
      if (text_.isExact() ? !textMatches : type_.isExact() && !typeMatches) break;
    }
    return current_ = noRecord;
  }

  // Whether this is the search that looks for the same and stands at this name.
  bool standsAt(int name, const Search& other) const {
    return text_ == other.text_ && type_ == other.type_ && name == current_ && isName(name) &&
           position_ <= DSNREC(names) && DSADIX(key(), position_) == name;
  }

 private:
  const Field<std::string>& key() const {
    return text_.isExact() || !type_.isExact() ? names.upperText : names.type;
  }

  Pattern text_, type_;
  int position_ = 0;
  int current_ = noRecord;
};

// The search that found the last name, so that going from name to name takes one step each.
Search remembered("", "");

// The name after one that DENAME gave before.
int nameAfter(int name, std::string_view text, std::string_view type) {
  Search search(text, type);
  if (!remembered.standsAt(name, search)) {
    remembered = search;
    int found = remembered.first();
    while (found != noRecord && found != name) found = remembered.next();
    if (found == noRecord) return noRecord;
  }
  return remembered.next();
}

void store(int name, std::string_view text, std::string_view type) {
  put(name, names.text, text, names.upperText, CsUpper(text), names.type, type);
  remembered = Search("", "");  // this name may match no more
}

int create(std::string_view text, std::string_view type) {
  int name;
  if (Search(text, type).first() != noRecord || DERECN(names, name) != Status::Ok) return noRecord;
  store(name, text, type);
  put(name, names.owner, noRecord);
  return name;
}

}  // namespace

void DENMDF() {
  if (names.exists()) return;
  names.define();
  DEILDF();
}

int DENAME(NameAction action, std::string_view text, std::string_view type, int name) {
  switch (action) {
    case NameAction::Create:
      return create(text, type);
    case NameAction::Find:
      return Search(text, type).first();
    case NameAction::Next:
      return nameAfter(name, text, type);
    case NameAction::Count:
      return static_cast<int>(DENILS(text, type).size());
  }
  return noRecord;
}

NameText DENAME(int name) {
  if (!isName(name)) return {};
  return {get(name, names.text), get(name, names.type)};
}

void setDENAME(int name, std::string_view text, std::string_view type) {
  if (isName(name)) return store(name, text, type);
  line("PROGRAMMING ERROR:");
  line("DENAME called with an illegal record number:", name);
  line("and with ACTION = PUT, NAME =", std::string(text) + ",TYPE =", type);
  MSGUSE(Level::Warning);
}

int DENOWN(int name) { return isName(name) ? get(name, names.owner) : noRecord; }

void setDENOWN(int name, int owner) {
  if (isName(name)) put(name, names.owner, owner);
}

int nameOf(int owner) {
  return names.exists() && DSRECX(owner) ? DSKEYI(names.owner, owner) : noRecord;
}

void DENDEL(int name) {
  if (!isName(name)) return;
  if (!DSRECX(DENOWN(name))) return DERECD(name);
  line("PROGRAMMING ERROR:");
  line("Cannot delete NAM:", get(name, names.text) + ". It has an owner.");
  MSGUSE(Level::Warning);
}

std::vector<std::string> DENLST(std::string_view text, std::string_view type) {
  std::vector<std::string> texts;
  for (const int name : DENILS(text, type)) texts.push_back(get(name, names.text));
  return texts;
}

std::vector<int> DENILS(std::string_view text, std::string_view type) {
  std::vector<int> found;
  Search search(text, type);
  for (int name = search.first(); name != noRecord; name = search.next()) found.push_back(name);
  return found;
}

}  // namespace korvelt
