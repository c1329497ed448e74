#pragma once

#include <string>
#include <vector>

#include "database/records.h"

namespace korvelt {

// Relations lead from one record to another. Each end has a type, a text of up to 16 characters
// that the caller chooses:
//
//   if (DERELA({"FAP-SCF", point}, {"SDV", value}) != Status::Ok) return Status::Failed;
//
//   const int value = DERELF({"FAP-SCF", point}, {"SDV"}).to.record;
//   for (const Relation& each : DERELL({"", point}, {"SDV"})) SDVDEL(each.to.record);
//
// Where relations are looked for, a blank type and noRecord stand for any.
struct RelationEnd {
  std::string type = {};
  int record = noRecord;

  bool operator==(const RelationEnd&) const = default;
};
struct Relation {
  RelationEnd from, to;

  bool operator==(const Relation&) const = default;
};

// Relations of all directories are kept in the one that is current now, which gets the table for
// them if it lacks it. To be called at every opening.
void DEYRDF();

// Adds a relation; one that exists already stays as it is.
Status DERELA(const RelationEnd& from, const RelationEnd& to);

// The first relation that matches; blank types and noRecord when there is none.
Relation DERELF(const RelationEnd& from, const RelationEnd& to);

// All relations that match.
std::vector<Relation> DERELL(const RelationEnd& from, const RelationEnd& to);

// Deletes all relations that match.
void DERELD(const RelationEnd& from, const RelationEnd& to);

// Deletes a record with all relations from and to it and all that its dynamic arrays hold.
void DERDEL(int record);

}  // namespace korvelt
