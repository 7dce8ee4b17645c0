/*
 * Decides by a purchase's token whether to grant it, only consume it, or skip it. Begin puts a
 * token in flight, and one of the Mark methods or Abort takes it out again.
 */
#include "Engine/Store/PurchaseTokenGuard.h"

namespace Norvex {

using namespace Kelvane::StorekitSdk;

std::string PurchaseTokenGuard::GetToken(const StorekitProduct *product) {
    const StorekitReceipt *receipt = product ? product->Receipt.get() : nullptr;
    if (!receipt)
        return {};
    const auto *android = dynamic_cast<const AndroidStorekitReceipt *>(receipt->ReceiptObject.get());
    for (const std::string &token : {receipt->consumeToken, receipt->orderId, android ? android->purchaseToken : "",
                                     receipt->AnalyticsTransactionId}) {
        if (!token.empty())
            return token;
    }
    return {};
}

PurchaseTokenAction PurchaseTokenGuard::Begin(const std::string &token) {
    if (token.empty())
        return PurchaseTokenAction::AwardAndConsume;
    // The insertion fails if the token is already in flight, which makes a repeated report a Skip.
    // A consumed token is caught first, and so never enters the set again.
    if (consumed.contains(token) || !inFlight.insert(token).second)
        return PurchaseTokenAction::Skip;
    return awarded.contains(token) ? PurchaseTokenAction::ConsumeOnly : PurchaseTokenAction::AwardAndConsume;
}

void PurchaseTokenGuard::MarkConsumeSucceeded(const std::string &token) {
    inFlight.erase(token);
    Insert(awarded, token);
    Insert(consumed, token);
}

}
