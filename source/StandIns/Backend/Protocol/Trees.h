#pragma once

#include "CommonSdk/Data/Data.h"
#include "CommonSdk/Data/LayOver.h"
#include "Foundation/Lenient.h"

// What the services of the protocol do with data trees.
namespace StandIns {

using Kelvane::CommonSdk::Data;
using Kelvane::CommonSdk::LayOver;

// A text that must be there and not be empty.
std::string RequiredText(const Dictionary &tree, std::string_view key);

// Whether it is a list of changes, such as [["game.maxEpisodes", 9], ["miniGame.enabled"]].
bool IsDelta(const Value &value);
// A changed copy of the tree. A delta that is none, or that would pad lists to fill the memory, throws.
Dictionary WithDelta(const Dictionary &tree, const List &delta);
// The same for a client's delta, but none where it does not fit: the client has another tree in mind then, and would
// repeat a refused delta for ever. One that is no delta throws.
Dictionary WithDeltaIfItFits(const Dictionary &tree, const List &delta);
// None where no delta leads exactly there: paths can't name every key, and 5 counts as "5".
List ExactDelta(const Dictionary &from, const Dictionary &to);
// The change of a delta that sets the path; null removes what is there.
List ChangeOf(std::string_view path, const Value &value);

// Positive, and in 31 bits.
int32_t VersionOf(const Value &tree);

}
