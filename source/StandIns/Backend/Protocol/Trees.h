#pragma once

#include "CommonSdk/Data/Data.h"
#include "CommonSdk/Data/LayOver.h"
#include "Foundation/Lenient.h"

// Helpers for data trees: required texts, lists of changes, and version numbers.
namespace StandIns {

using Kelvane::CommonSdk::Data;
using Kelvane::CommonSdk::LayOver;

// Returns the text at the key. Throws if there is none, or if it is empty.
std::string RequiredText(const Dictionary &tree, std::string_view key);

// Whether it is a list of changes, such as [["game.maxEpisodes", 9], ["miniGame.enabled"]].
bool IsDelta(const Value &value);
// A changed copy of the tree. Throws if the delta is invalid, or reaches so far behind a list's end that filling the
// gap could use up the memory.
Dictionary WithDelta(const Dictionary &tree, const List &delta);
// Like WithDelta, but returns null if the delta doesn't fit. An error would make the client repeat its request for
// ever, so it is thrown only if the delta is no list of changes.
Dictionary WithDeltaIfItFits(const Dictionary &tree, const List &delta);
// Returns the changes from one tree to the other. Null if they wouldn't lead exactly there: paths can't name every key,
// and 5 counts as equal to "5".
List ExactDelta(const Dictionary &from, const Dictionary &to);
// Returns a delta's entry: [path, value], which sets the path, or [path] for null, which removes it.
List ChangeOf(std::string_view path, const Value &value);

// Returns a version number that follows from the tree's content. It is positive, and fits 31 bits.
int32_t VersionOf(const Value &tree);

}
