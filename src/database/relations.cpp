#include "database/relations.h"

#include "base/text.h"
#include "database/current_directory.h"
#include "database/dynamic_arrays.h"
#include "database/integer_lists.h"
#include "database/searches.h"

namespace korvelt {

namespace {

constexpr int typeLength = 16;

constinit const struct : TableDefinition {
  Field<int> fromDirectory{*this, "FDI", "Relation from directory"};
  Field<std::string> fromType{*this, "FTY", kind::text(typeLength), "Relation from type"};
  Field<int> fromRecord{*this, "FRC", kind::integerKey(1000), "Relation from record"};
  Field<int> toDirectory{*this, "TDI", "Relation to directory"};
  Field<std::string> toType{*this, "TTY", kind::text(typeLength), "Relation to type"};
  Field<int> toRecord{*this, "TRC", kind::integerKey(1000), "Relation to record"};
} relations{{"YRL", "Relation description"}};

// One end of a relation in the table.
struct EndFields {
  const Field<int>& directory;
  const Field<std::string>& type;
  const Field<int>& record;
};
constexpr EndFields from{relations.fromDirectory, relations.fromType, relations.fromRecord};
constexpr EndFields to{relations.toDirectory, relations.toType, relations.toRecord};

DirectoryName relationDirectory;  // that has the table

RelationEnd stored(RelationEnd end) {
  end.type = trimEnd(std::string_view(end.type).substr(0, typeLength));
  return end;
}

// Looks for relations, in the directory that has them, between records of the current one.
class Search {
 public:
  Search(const RelationEnd& fromEnd, const RelationEnd& toEnd)
      : directory_(DEDIR()),
        from_(stored(fromEnd)),
        to_(stored(toEnd)),
        inRelations_(relationDirectory) {
    if (!relations.exists()) return;
    key_ = from_.record != noRecord || to_.record == noRecord ? &from.record : &to.record;
    value_ = from_.record != noRecord ? from_.record : to_.record;
    if (value_ != noRecord && DSKEYI(*key_, value_, &position_) == noRecord) return;
    count_ = DSNREC(relations);
    --position_;
  }

  // The next relation that matches, noRecord at the end.
  int next() {
    while (position_ < count_) {
      const int relation = DSADIX(*key_, ++position_);
      if (value_ != noRecord && get(relation, *key_) != value_) break;
      if (matches(relation, from, from_) && matches(relation, to, to_)) return relation;
    }
    return noRecord;
  }

  int directory() const { return directory_; }

 private:
  bool matches(int relation, const EndFields& fields, const RelationEnd& end) const {
    return get(relation, fields.directory) == directory_ &&
           (end.record == noRecord || get(relation, fields.record) == end.record) &&
           (end.type.empty() || get(relation, fields.type) == end.type);
  }

  int directory_;
  RelationEnd from_, to_;
  InDirectory inRelations_;
  const Field<int>* key_ = nullptr;
  int value_ = noRecord;  // of the key
  int position_ = 1, count_ = 0;
};

Relation read(int relation) {
  Relation result;
  get(relation, from.type, result.from.type, from.record, result.from.record);
  get(relation, to.type, result.to.type, to.record, result.to.record);
  return result;
}

}  // namespace

void DEYRDF() {
  relationDirectory = DSCDIR();
  if (!relations.exists()) relations.define();
  DEILDF();
}

Status DERELA(const RelationEnd& fromEnd, const RelationEnd& toEnd) {
  const Relation wanted{stored(fromEnd), stored(toEnd)};
  Search search(fromEnd, toEnd);
  int relation;
  while ((relation = search.next()) != noRecord)
    if (read(relation) == wanted) return Status::Ok;
  if (DSRECN(relations, relation) != Status::Ok) return Status::Failed;
  const auto store = [&](const EndFields& fields, const RelationEnd& end) {
    put(relation, fields.directory, search.directory(), fields.type, end.type, fields.record,
        end.record);
  };
  store(from, wanted.from);
  store(to, wanted.to);
  return Status::Ok;
}

Relation DERELF(const RelationEnd& fromEnd, const RelationEnd& toEnd) {
  Search search(fromEnd, toEnd);
  const int relation = search.next();
  return relation == noRecord ? Relation{} : read(relation);
}

std::vector<Relation> DERELL(const RelationEnd& fromEnd, const RelationEnd& toEnd) {
  std::vector<Relation> found;
  Search search(fromEnd, toEnd);
  for (int relation; (relation = search.next()) != noRecord;) found.push_back(read(relation));
  return found;
}

void DERELD(const RelationEnd& fromEnd, const RelationEnd& toEnd) {
  std::vector<int> found;
  Search search(fromEnd, toEnd);
  for (int relation; (relation = search.next()) != noRecord;) found.push_back(relation);
  for (const int relation : found) DSRECD(relation);
}

void DERDEL(int record) {
  DERELD({"", record}, {});
  DERELD({}, {"", record});
  DERECD(record);
}

}  // namespace korvelt
