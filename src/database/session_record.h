// Which program wrote a model, in which version, and who used it when (table ADM).
#pragma once

#include <string>

#include "base/status.h"

namespace korvelt {

struct Session {
  std::string program, version;  // 16 characters each
  int dataVersion = 0;           // of the tables and what they mean
  std::string title;             // 72 characters
};

// Defines the table of sessions.
void DAADMT();

enum class SessionAction {
  Init,    // the first session of a new model
  Change,  // a new session, of another program or version
  Enter,   // a new session like the last one; `session` gets what that was
  Last,    // tells the last session, creates nothing
  Exit     // the last session ends now
};

// Writes or reads a session. Fails when the model has no table for them, when Init finds sessions
// and when the others find none.
Status DASESS(SessionAction action, Session& session);

// The same for models that only the probabilistic engine works on. They have one record instead of
// sessions; but reading works on both kinds of models and tells the first session.
void DEADDF();
enum class AdministrationAction { Write, Read };
Status DEADM(AdministrationAction action, Session& session);

}  // namespace korvelt
