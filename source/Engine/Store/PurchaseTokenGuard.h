#pragma once

#include "StorekitSdk/StorekitRecords.h"

#include <set>

namespace Norvex {

// What is to be done when the store reports a purchase.
enum class PurchaseTokenAction : int32_t { AwardAndConsume, ConsumeOnly, Skip };

// The purchases that the store has reported since the start, so that one which it reports twice is not granted twice.
// An empty token is none, and never remembered.
class PurchaseTokenGuard {
public:
    // The first identifier that the store has given the purchase. May be empty.
    static std::string GetToken(const Kelvane::StorekitSdk::StorekitProduct *product);

    PurchaseTokenAction Begin(const std::string &token);
    bool IsConsumed(const std::string &token) const { return consumed.contains(token); }
    void MarkAwarded(const std::string &token) { Insert(awarded, token); }
    void MarkConsumeSucceeded(const std::string &token);
    // The next report is dealt with again.
    void MarkConsumeFailed(const std::string &token) { inFlight.erase(token); }
    void Abort(const std::string &token) { inFlight.erase(token); }

private:
    static void Insert(std::set<std::string> &tokens, const std::string &token) {
        if (!token.empty())
            tokens.insert(token);
    }

    // Being processed; granted; and done with.
    std::set<std::string> inFlight;
    std::set<std::string> awarded;
    std::set<std::string> consumed;
};

}
