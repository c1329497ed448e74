// Reads a description of menus and dialogs and builds the item tree from it. The language:
//
//   KORVELT:                                     % the application
//   TalvoDbs ActTxt "Initiate" CbkAcc KRVINX     % the start-up dialog
//   DefineList "Fatigue point" Ident "FAPall" Type "Name" CbkFil FAPLSX
//   MenuBar { PullDownMenu "Print" { RefCopy DialogBox PriPoint } }
//   PriPoint:                                    % a block, placed wherever RefCopy names it
//   { DialogBox "Fatigue point" ActTxt "Pri+FAP" { ... FinalButtons Action ("OK","Cancel") } }
//
// session.cpp calls this once, before anything is shown. A description is loaded whole or not at
// all: the first error ends the program with a message that names file and line.
//
// characters and include files  description/source.cpp
// words                         description/scanner.cpp
// grammar and actions           description/parser.cpp
// RefCopy and RefJump           description/references.cpp
// attribute values              description/attribute_values.cpp
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "ui/items/root.h"

namespace korvelt {

// Loads the file that the option MENUFILE names, else `builtIn`. Nothing, after a message, when
// there is an error in it.
std::unique_ptr<Root> QuDescLoad(std::string_view builtIn);

// The same for a text, with the message instead of the end; nothing after an error.
std::unique_ptr<Root> readDescription(std::string_view text, std::string& error);

}  // namespace korvelt
