// The standard input as the other end of a conversation.
#pragma once

namespace korvelt {

// Whether the next read of standard input finds something there (or its end) and need not wait.
bool inputIsWaiting();

}  // namespace korvelt
