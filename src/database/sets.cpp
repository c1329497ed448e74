#include "database/sets.h"

#include <algorithm>
#include <climits>

#include "base/messages.h"
#include "base/text.h"
#include "database/key_tree.h"
#include "database/searches.h"
#include "database/tables.h"

namespace korvelt {

namespace {

const Table sets("DM");
const Field<std::string> nameOfSet("SET.NAM");
const Field<int> typeCount("DMNTYP");  // 0 or 1
const Field<int> tableOf("DMTYPS"), directoryOf("DMIDIR"), subDirectoryOf("DMIDR2");
const Field<int> typeId("DMTYID"), listedCount("DMNARR"), complement("DMCMPL");
const Field<int> objects("DMBTRE");  // a tree of the objects that are listed
const Field<int> sorted("DMSBTR");   // a tree that leads from sort keys to the members
const Field<int> sortOrder("DMSTYP"), sortKeyLength("DMNKEY");
const Field<int> updates("DMUBTR"), updateType("DMUTYP");  // not used

// Values of `complement`.
constexpr int listsMembers = -1, listsOthers = 0;

constexpr int noTree = noRecord;
constexpr int nameLength = 8;

bool has(int set, const ObjectType& type) {
  return DMHTYP(set, type.table) &&
         (type.directory == anyDirectory || (get(set, directoryOf) == type.directory &&
                                             get(set, subDirectoryOf) == type.subDirectory));
}

void deleteTree(int set, const Field<int>& tree) {
  if (const int root = get(set, tree); root != noTree) D1BDLT(root);
  put(set, tree, noTree);
}

void forgetOrder(int set) {
  deleteTree(set, sorted);
  deleteTree(set, updates);
  put(set, sortOrder, 0, updateType, 0);
}

void clear(int set, int newComplement) {
  forgetOrder(set);
  deleteTree(set, objects);
  put(set, listedCount, 0, complement, newComplement);
}

bool isListed(int set, int object) {
  return get(set, listedCount) > 0 && D1BFND(get(set, objects), std::span(&object, 1));
}

int list(int set, int object) {
  if (get(set, listedCount) == 0) {
    deleteTree(set, objects);
    int tree;
    if (const int status = D1BNEW(TreeKeys::Unique, 1, tree)) return status;
    put(set, objects, tree);
  }
  bool inserted;
  constexpr int unusedAddress = 0;
  if (const int status = D1BPUT(get(set, objects), std::span(&object, 1), unusedAddress, &inserted))
    return status;
  if (!inserted) return 0;
  put(set, listedCount, get(set, listedCount) + 1);
  forgetOrder(set);
  return 0;
}

void strike(int set, int object) {
  if (get(set, listedCount) == 0 || !D1BREM(get(set, objects), std::span(&object, 1))) return;
  put(set, listedCount, get(set, listedCount) - 1);
  forgetOrder(set);
}

bool holdsAll(int set) { return get(set, complement) == listsOthers && get(set, listedCount) == 0; }

ObjectType typeOf(int set) {
  return {get(set, tableOf), get(set, directoryOf), get(set, subDirectoryOf)};
}

}  // namespace

void DMDTB() {
  DSTAB("DM", "DS implementation of set");
  DSFLD("DMNTYP", kind::integer, "Number of types in the set");
  DSFLD("DMTYPS", kind::integer, "Object type");
  DSFLD("DMIDIR", kind::integer, "Object directory");
  DSFLD("DMIDR2", kind::integer, "Object directory sub-identificator");
  DSFLD("DMNARR", kind::integer, "Number of objects");
  DSFLD("DMCMPL", kind::integer, "Complement");
  DSFLD("DMTYID", kind::integer, "Internal ident of typ/dir/dir2");
  DSFLD("DMBTRE", kind::integer, "B-Tree for objects");
  DSFLD("DMSBTR", kind::integer, "Sort B-tree");
  DSFLD("DMSTYP", kind::integer, "Sort type variable");
  DSFLD("DMNKEY", kind::integer, "Number of values in sort key");
  DSFLD("DMUBTR", kind::integer, "Update B-tree");
  DSFLD("DMUTYP", kind::integer, "Update type");
  DSFLD("SET.NAM", kind::textKey(nameLength, 100), "Name of Set.");
  D1BDTB();
}

int DMNEW(int& set) { return DSRECN(sets, set); }

int DMADDT(int set, const ObjectType& type) {
  if (get(set, typeCount) > 0) {
    MSGPUT("DS SET MODULE HANDLES ONLY ONE DATATYPE IN THE SET");
    MSGUSE(-1);
    return -1;
  }
  put(set, typeCount, 1, tableOf, type.table, directoryOf, type.directory, subDirectoryOf,
      type.subDirectory, listedCount, 0, complement, listsMembers, typeId, 1);
  put(set, objects, noTree, sorted, noTree, sortOrder, 0, sortKeyLength, 0, updates, noTree,
      updateType, 0);
  return 0;
}

int DMSNAM(std::string_view name, int table) {
  name = trimEnd(name.substr(0, nameLength));  // as it is stored
  int position;
  if (DSKEYC(nameOfSet, name, &position) == noRecord) return noRecord;
  for (; position <= DSNREC(sets); ++position) {
    const int set = DSADIX(nameOfSet, position);
    if (get(set, nameOfSet) != name) break;
    if (DMHTYP(set, table)) return set;
  }
  return noRecord;
}

bool DMHTYP(int set, int table) { return get(set, typeCount) > 0 && get(set, tableOf) == table; }

SetSize DMNMEM(int set, const ObjectType& type) {
  if (!has(set, type)) return {};
  return {get(set, listedCount), get(set, complement) == listsOthers};
}

int DMADDM(int set, const ObjectType& type, int object) {
  if (!DMHTYP(set, type.table)) return 0;
  if (!has(set, type)) return DMADDT(set, type);  // which tells that it can't
  if (get(set, complement) == listsMembers) return list(set, object);
  strike(set, object);
  return 0;
}

int DMREMM(int set, const ObjectType& type, int object) {
  if (!has(set, type)) return 0;
  if (get(set, complement) == listsOthers) return list(set, object);
  strike(set, object);
  return 0;
}

void DMEMPT(int set, const ObjectType& type) {
  if (has(set, type)) clear(set, listsMembers);
}

void DMFILL(int set, const ObjectType& type) {
  if (has(set, type)) clear(set, listsOthers);
}

int DMUNIO(int set, int other) {
  if (set == other || get(other, typeCount) == 0) return 0;
  const ObjectType type = typeOf(other);
  if (!has(set, type))
    if (const int status = DMADDT(set, type)) return status;
  if (holdsAll(other)) {
    DMFILL(set, type);
    return 0;
  }
  for (const int object : membersOf(other))
    if (const int status = DMADDM(set, type, object)) return status;
  return 0;
}

int DMSUBS(int set, int other) {
  if (get(other, typeCount) == 0 || !has(set, typeOf(other))) return 0;
  const ObjectType type = typeOf(set);
  if (set == other || holdsAll(other)) {
    DMEMPT(set, type);
    return 0;
  }
  for (const int object : membersOf(other))
    if (const int status = DMREMM(set, type, object)) return status;
  return 0;
}

int DMSORT(int set, const ObjectType& type, int keyLength, SortOrder order,
           const FillKey& fillKey) {
  if (!has(set, type) || get(set, sortOrder) != 0) return 0;
  int tree;
  if (const int status = D1BNEW(TreeKeys::Repeated, keyLength, tree)) return status;
  std::vector<int> key(keyLength);
  for (const int object : membersOf(set)) {
    fillKey(object, key);
    if (order == SortOrder::Descending)
      for (int& word : key) word = -std::max(word, -INT_MAX);
    if (const int status = D1BPUT(tree, key, object)) {
      D1BDLT(tree);
      return status;
    }
  }
  put(set, sorted, tree, sortOrder, static_cast<int>(order), sortKeyLength, keyLength);
  return 0;
}

std::vector<int> membersOf(int set) {
  std::vector<int> members;
  if (get(set, typeCount) == 0) return members;
  constexpr int first = INT_MIN;
  if (get(set, sortOrder) != 0) {
    for (TreeEntry entry{std::vector(get(set, sortKeyLength), first)};
         D1BNXT(get(set, sorted), entry);)
      members.push_back(entry.address);
  } else if (get(set, complement) == listsOthers) {
    for (const int object : recordsOf(get(set, tableOf)))
      if (!isListed(set, object)) members.push_back(object);
  } else if (get(set, listedCount) > 0) {
    for (TreeEntry entry{{first}}; D1BNXT(get(set, objects), entry);)
      members.push_back(entry.key.front());
  }
  return members;
}

}  // namespace korvelt
