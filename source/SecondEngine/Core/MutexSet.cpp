/*
 * Names lock holders and builds the errors that MutexSet throws when an unlock fails.
 */
#include "SecondEngine/Core/MutexSet.h"

#include "Foundation/Format.h"
#include "Foundation/Types.h"

namespace PuzzleGame {

std::string ToText(const Locker &locker) { return locker ? Type::Of(*locker.type).FullName() : "Nobody"; }

void Detail::ThrowNotLocked(const std::string &subject) {
    throw InvalidOperationError(Format("Wasn't locked: {0}", subject));
}

void Detail::ThrowNotOwner(Locker locker, Locker owner, const std::string &subject) {
    // `locker` is whoever tried to unlock, `owner` the one that holds the lock.
    throw InvalidOperationError(Format("{0} didn't have lock, {1} owns {2}", ToText(locker), ToText(owner), subject));
}

}
