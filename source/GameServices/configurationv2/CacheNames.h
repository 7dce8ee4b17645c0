#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// The names of the configuration's files. Most of them come from the server, and all files are in the folder of the
// player's other data. So a name is refused if it could lead out of the folder, or is that of another kind of file.
namespace gs::configurationv2 {

// The name of the fingerprint 0, which stands for none.
inline constexpr std::string_view ZERO_FPNAME = "AAAAAAAAAAA=";
// The name of the server's current base until its fingerprint is known.
inline constexpr std::string_view RESYNC_NAME = "current";

// The name of a base or a whitelist.
std::string FingerprintName(int64_t fingerprint);
std::optional<int64_t> FingerprintOfName(std::string_view name);

// Whether the text has only the characters of a token. A transform archive has the name of its base, followed by the
// token.
bool IsToken(std::string_view text);
// Whether the root can be overridden: the file of an override has the root's name.
bool IsOverrideName(std::string_view root);

}
