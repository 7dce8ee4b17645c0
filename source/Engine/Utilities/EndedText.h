#pragma once

#include <string>
#include <string_view>

namespace Norvex {

// What a countdown says once TimeFormat::HasEnded, by the key of its word for that. Until the servers have told the
// time it may go on and pay all the same, so it only says that the player is offline, or nothing yet if he isn't.
std::string EndedText(std::string_view key);

}
