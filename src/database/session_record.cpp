#include "database/session_record.h"

#include "base/clock.h"
#include "base/environment.h"
#include "database/dynamic_arrays.h"
#include "database/tables.h"

namespace korvelt {

namespace {

const Table sessions("ADM");
const Field<int> sessionNumber("ADM.INX"), dataVersion("ADM.DBV");
const Field<std::string> program("ADM.APN"), programVersion("ADM.APV"), title("ADM.TTL");
const Field<std::string> user("ADM.USR"), begin("ADM.DTA"), end("ADM.DTE");

Session read(int record) {
  Session session;
  get(record, program, session.program, programVersion, session.version, dataVersion,
      session.dataVersion, title, session.title);
  return session;
}

void write(int record, const Session& session) {
  put(record, program, session.program, programVersion, session.version, dataVersion,
      session.dataVersion, title, session.title);
}

std::string now() { return UTDATE() + " " + UTTIME(); }

int beginSession(int number, const Session& session) {
  int record;
  if (const int status = DERECN(sessions, record)) return status;
  write(record, session);
  put(record, sessionNumber, number, user, UTUSER(), begin, now(), end, "*** NOT CLOSED ***");
  return 0;
}

}  // namespace

void DAADMT() {
  DSTAB("ADM", "Data Base Administration");
  DSFLD("ADM.INX", kind::integerKey(100), "Session index");
  DSFLD("ADM.APN", kind::textKey(16, 100), "Application name");
  DSFLD("ADM.DBV", kind::integer, "Application data structure version");
  DSFLD("ADM.APV", kind::text(16), "Application version identification");
  DSFLD("ADM.DSV", kind::text(16), "Version id of file handling system (DS)");
  DSFLD("ADM.USR", kind::text(72), "User names");
  DSFLD("ADM.DTA", kind::text(24), "Database access date");
  DSFLD("ADM.DTE", kind::text(24), "Database exit date");
  DSFLD("ADM.TTL", kind::text(72), "Database title");
}

int DASESS(SessionAction action, Session& session) {
  if (!sessionNumber.exists()) return -1;
  const int last = DSADAD(sessions, Step::Previous, noRecord);
  if (action == SessionAction::Init) return last == noRecord ? beginSession(1, session) : -2;
  if (last == noRecord) return -3;
  switch (action) {
    case SessionAction::Init:
    case SessionAction::Change:
      return beginSession(get(last, sessionNumber) + 1, session);
    case SessionAction::Enter:
      session = read(last);
      return beginSession(get(last, sessionNumber) + 1, session);
    case SessionAction::Last:
      session = read(last);
      return 0;
    case SessionAction::Exit:
      put(last, end, now());
      return 0;
  }
  return -4;
}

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

int DEADM(AdministrationAction action, Session& session) {
  if (!program.exists() || !programVersion.exists() || !dataVersion.exists() || !title.exists())
    return -1;
  const int record = DSADAD(sessions, Step::Next, noRecord);
  if (action == AdministrationAction::Read) {
    if (record == noRecord) return -3;
    session = read(record);
    return 0;
  }
  if (record != noRecord) return -2;
  int created;
  if (const int status = DERECN(sessions, created)) return status;
  write(created, session);
  return 0;
}

}  // namespace korvelt
