// Checks that each link either is no payment link, or names a purchase whose id can safely be part of a URL.

#include "Engine/Links/DeepLinkService.h"
#include "Game/Store/WebPayments/WebPurchaseRecords.h"

using namespace Tarrowby;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t *data, size_t size) {
    const std::string link(reinterpret_cast<const char *>(data), size);
    Norvex::DeepLinkService::ParseQueryString(link);
    const PurchaseLink parsed = PurchaseStatusUtils::ParseStatusFromDeepLink(link);
    const bool isSafe = parsed.purchaseId.find_first_of("/?#%&. ") == std::string::npos;
    if (!isSafe || parsed.purchaseId.empty() != (parsed.status == PurchaseStatus::Unknown))
        abort();
    return 0;
}
