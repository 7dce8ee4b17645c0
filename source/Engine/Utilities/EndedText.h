#pragma once

#include <string>
#include <string_view>

namespace Norvex {

// The text of a countdown that has ended, by its translation key. Until the servers' time is known, the event may in
// fact still go on, so the text only says that the player is offline, or "…" if he is online.
std::string EndedText(std::string_view key);

}
