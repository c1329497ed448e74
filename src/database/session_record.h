// Which program wrote a model, in which version, and who used it when (table ADM).
#pragma once

#include <string>

namespace korvelt {

struct Session {
  std::string program, version;  // 16 characters each
  int dataVersion = 0;           // of the tables and what they mean
  std::string title;             // 72 characters
};

// Defines the table of sessions in a new model.
void DAADMT();

enum class SessionAction {
  init,    // the first session of a new model
  change,  // a new session, of another program or version
  enter,   // a new session like the last one; `session` gets what that was
  last,    // tells the last session, creates nothing
  exit     // the last session ends now
};

// Writes or reads a session. -1: the model has no table for them, -2: `init` found sessions, -3:
// the others found none; other values: there was no room.
[[nodiscard]] int DASESS(SessionAction action, Session& session);

// The same for models that only the probabilistic engine works on. They have one record instead of
// sessions; but reading works on both kinds of models and tells the first session.
void DEADDF();
enum class AdministrationAction { write, read };
[[nodiscard]] int DEADM(AdministrationAction action, Session& session);

}  // namespace korvelt
