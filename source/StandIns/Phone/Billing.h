#pragma once

#include "Foundation/Signal.h"

#include <map>
#include <string>
#include <vector>

namespace StandIns {

// The phone's store: sells the game's products at their prices in dollars, but charges nobody. Like a real store, it
// records each purchase in a file of its own before it answers, and each purchase pauses and resumes the game.
struct Billing {
    enum class Answer { Right, Late, Twice, Missing, Failure };
    // How far the store has come with a purchase. At the first moment it has done nothing yet.
    enum class Moment { Asked, Charged, AskedToConsume, Consumed };

    static Billing &Current();

    // How the store answers "initialize", "purchase", "consume" and "refreshPurchases" from now on. Calls without an
    // entry get Answer::Right. A purchase with Answer::Failure is not charged.
    std::map<std::string, Answer, std::less<>> answers;
    // Called at each Moment of a purchase, before the store answers the game. Purchases that are paid later skip
    // Charged.
    Delegate<void(Moment moment)> onMoment;

    static constexpr float LateBy = 5;
    // A purchase that is to be paid later is paid after this many seconds.
    static constexpr float PaysLaterBy = 60;

    // --- Recorded purchases ---

    // How many purchases have been paid.
    static int32_t Charges();
    // The products of all purchases that the game hasn't consumed yet, whether paid or still to be paid.
    static std::vector<std::string> Unconsumed();
    // Drops the purchases that are still to be paid. Like a real store, this one tells nobody of it.
    static void Decline();
};

}
