#pragma once

#include "StorekitSdk/StorekitRecords.h"

#include <set>

namespace Norvex {

// What to do when the store reports a purchase.
enum class PurchaseTokenAction : int32_t { AwardAndConsume, ConsumeOnly, Skip };

// Remembers which purchases the store has reported since the start, so that none is granted twice. Those with an empty
// token aren't remembered.
class PurchaseTokenGuard {
public:
    // The first identifier on the purchase's receipt that isn't empty. Empty if there is none.
    static std::string GetToken(const Kelvane::StorekitSdk::StorekitProduct *product);

    PurchaseTokenAction Begin(const std::string &token);
    bool IsConsumed(const std::string &token) const { return consumed.contains(token); }
    void MarkAwarded(const std::string &token) { Insert(awarded, token); }
    void MarkConsumeSucceeded(const std::string &token);
    // If the store reports the purchase again, it is handled again.
    void MarkConsumeFailed(const std::string &token) { inFlight.erase(token); }
    void Abort(const std::string &token) { inFlight.erase(token); }

private:
    static void Insert(std::set<std::string> &tokens, const std::string &token) {
        if (!token.empty())
            tokens.insert(token);
    }

    // The tokens of purchases that are in progress, that were granted, and that are consumed.
    std::set<std::string> inFlight;
    std::set<std::string> awarded;
    std::set<std::string> consumed;
};

}
