#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// The names under which the configuration keeps its files. Most of them come from the server, and all lie in the folder
// of the player's other data: whatever could leave it, or name a file of another kind, is no name.
namespace gs::configurationv2 {

// That of the fingerprint 0, which stands for none.
inline constexpr std::string_view ZERO_FPNAME = "AAAAAAAAAAA=";
// Where the server's current base waits until its fingerprint is known.
inline constexpr std::string_view RESYNC_NAME = "current";

// Of a base or a whitelist.
std::string FingerprintName(int64_t fingerprint);
std::optional<int64_t> FingerprintOfName(std::string_view name);

// A transform archive has the name of its base with the token behind it.
bool IsToken(std::string_view text);
// An override has the name of its root.
bool IsOverrideName(std::string_view root);

}
