#include "database/session_record.h"

#include "base/clock.h"
#include "base/environment.h"
#include "database/dynamic_arrays.h"
#include "database/tables.h"

namespace korvelt {

namespace {

constinit const struct : TableDefinition {
  Field<int> number{*this, "INX", kind::integerKey(100), "Session index"};
  Field<std::string> program{*this, "APN", kind::textKey(16, 100), "Application name"};
  Field<int> dataVersion{*this, "DBV", "Application data structure version"};
  Field<std::string> programVersion{*this, "APV", kind::text(16),
                                    "Application version identification"};
  Field<std::string> fileVersion{*this, "DSV", kind::text(16),
                                 "Version id of file handling system (DS)"};
  Field<std::string> user{*this, "USR", kind::text(72), "User names"};
  Field<std::string> begin{*this, "DTA", kind::text(24), "Database access date"};
  Field<std::string> end{*this, "DTE", kind::text(24), "Database exit date"};
  Field<std::string> title{*this, "TTL", kind::text(72), "Database title"};
} sessions{{"ADM", "Data Base Administration"}};

Session read(int record) {
  Session session;
  get(record, sessions.program, session.program, sessions.programVersion, session.version,
      sessions.dataVersion, session.dataVersion, sessions.title, session.title);
  return session;
}

void write(int record, const Session& session) {
  put(record, sessions.program, session.program, sessions.programVersion, session.version,
      sessions.dataVersion, session.dataVersion, sessions.title, session.title);
}

std::string now() { return UTDATE() + " " + UTTIME(); }

Status beginSession(int number, const Session& session) {
  int record;
  if (DERECN(sessions, record) != Status::Ok) return Status::Failed;
  write(record, session);
  put(record, sessions.number, number, sessions.user, UTUSER(), sessions.begin, now(), sessions.end,
      "*** NOT CLOSED ***");
  return Status::Ok;
}

}  // namespace

void DAADMT() { sessions.define(); }

Status DASESS(SessionAction action, Session& session) {
  if (!sessions.number.exists()) return Status::Failed;
  const int last = DSADAD(sessions, Step::Previous, noRecord);
  if (action == SessionAction::Init)
    return last == noRecord ? beginSession(1, session) : Status::Failed;
  if (last == noRecord) return Status::Failed;
  switch (action) {
    case SessionAction::Init:
    case SessionAction::Change:
      return beginSession(get(last, sessions.number) + 1, session);
    case SessionAction::Enter:
      session = read(last);
      return beginSession(get(last, sessions.number) + 1, session);
    case SessionAction::Last:
      session = read(last);
      return Status::Ok;
    case SessionAction::Exit:
      put(last, sessions.end, now());
      return Status::Ok;
  }
  return Status::Failed;
}

// Models of the engine alone have another form of the table. Fields that are in both have the same
// handle.
void DEADDF() {
  DSTAB("ADM", "Data Base Administration");
  DSFLD("ADM.APN", kind::textKey(16, 100), "Application name");
  DSFLD("ADM.DBV", kind::integer, "Application data structure version");
  DSFLD("ADM.APV", kind::text(16), "Application version identification");
  DSFLD("ADM.DSV", kind::text(16), "Version id of file handling system (DS)");
  DSFLD("ADM.USR", kind::texts(2, 72), "User names");
  DSFLD("ADM.DTE", kind::texts(2, 24), "Database dates");
  DSFLD("ADM.TTL", kind::text(72), "Database title");
  DSFLD("ADM.GRD", kind::texts(3, 16), "Default graphics device");
}

Status DEADM(AdministrationAction action, Session& session) {
  if (!sessions.program.exists() || !sessions.programVersion.exists() ||
      !sessions.dataVersion.exists() || !sessions.title.exists())
    return Status::Failed;
  const int record = DSADAD(sessions, Step::Next, noRecord);
  if (action == AdministrationAction::Read) {
    if (record == noRecord) return Status::Failed;
    session = read(record);
    return Status::Ok;
  }
  if (record != noRecord) return Status::Failed;
  int created;
  if (DERECN(sessions, created) != Status::Ok) return Status::Failed;
  write(created, session);
  return Status::Ok;
}

}  // namespace korvelt
