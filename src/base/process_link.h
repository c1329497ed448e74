// The link to a partner process that may drive the program: events, commands and the contents of
// value buffers go over it. A partner belongs to the value buffer of the same name.
//
// No transport is built in, so a partner is never reached: commands come from the standard input
// and the data of an event go to the standard output. HlvUseTransport puts another in its place.
//
// Failures leave a message and a recorded status of module "DATABUF PROCESS".
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace korvelt {

// Selects the partner process and its value buffer; both are made when there are none.
void HlvSet(std::string_view name);

// Forgets a partner without open connection. Its value buffer stays.
void HlvDelete(std::string_view name);

// Connect to the selected partner, and end the connection.
void HlvOpen();
void HlvClose();
bool HlvIsOpen();

// Sends an event, after the contents of the selected buffer when `withData`. False when there is no
// connection; the data then go to the standard output.
bool HlvSendEvent(int event, bool withData);

// Waits for this event, or for any with 999, and stores the data that come before it. 999: failed.
int HlvReceiveEvent(int wanted);

// The next command: from the partner or, without one, a line from the standard input with its line
// end after showing the prompt. Empty at the end of the input. A line that the user gives up with
// Ctrl-C comes back as "\n". Nothing when the partner fails.
std::optional<std::string> HlvReceiveCommand(std::string_view prompt);

// Takes in what the partner has sent meanwhile.
void HlvPoll();

// Attributes of the selected partner by name, which may be shortened: "PARENT-NODE", "DEBUG-FILE",
// "NET-ADDRESS" and others.
void HlvSetText(std::string_view attribute, std::string_view text);
void HlvSetInt(std::string_view attribute, int value);
[[nodiscard]] int HlvGetInt(std::string_view attribute, int& value);

}  // namespace korvelt
