#pragma once

#include "Foundation/Signal.h"

#include <map>
#include <string>
#include <vector>

namespace StandIns {

// The phone's store. It sells the game's products at their prices in dollars, and charges nobody; but it keeps books,
// in a file of its own, as one that does: nothing is answered before it stands there. Its sheet covers the game, which
// is therefore paused and resumed by every purchase.
struct Billing {
    enum class Answer { Right, Late, Twice, Missing, Failure };
    // What the store has come to with a purchase. The first is before it has done anything.
    enum class Moment { Asked, Charged, AskedToConsume, Consumed };

    static Billing &Current();

    // By the call that it is for: "initialize", "purchase", "consume", "refreshPurchases". They hold until they are
    // changed; all others are right. A purchase that is a failure is not charged.
    std::map<std::string, Answer, std::less<>> answers;
    // Within the call.
    Delegate<void(Moment moment)> onMoment;

    static constexpr float LateBy = 5;
    // How long a player who pays later takes.
    static constexpr float PaysLaterBy = 60;

    // --- The books ---

    // So many purchases have been paid.
    static int32_t Charges();
    // The products that have been paid, or are to be, and are not consumed.
    static std::vector<std::string> Unconsumed();
    // What is still to be paid never is. A real store tells nobody, and no longer knows of it.
    static void Decline();
};

}
