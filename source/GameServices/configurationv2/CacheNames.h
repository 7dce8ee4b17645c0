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
// The name of a downloaded base configuration until its fingerprint is known.
inline constexpr std::string_view RESYNC_NAME = "current";

// The file name of the base configuration or whitelist with this fingerprint.
std::string FingerprintName(int64_t fingerprint);
std::optional<int64_t> FingerprintOfName(std::string_view name);

// Whether the text has only characters that the token of a transform archive may have. The archive's name is that of
// its base, followed by the token.
bool IsToken(std::string_view text);
// Whether the root may be used as a file name. Its override is stored under that name.
bool IsOverrideName(std::string_view root);

}
