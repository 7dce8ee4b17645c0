#pragma once

#include <string>
#include <string_view>

namespace Norvex {

// The translated text for a countdown that has ended. As long as the servers' time is unknown, the event may in fact
// still go on: then the text only says that the player is offline, or "…" if he is online.
std::string EndedText(std::string_view key);

}
