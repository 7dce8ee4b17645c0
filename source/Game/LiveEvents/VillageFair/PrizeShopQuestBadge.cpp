/*
 * Gives the prize shop a badge type of its own that behaves just as BaseEventBadge does.
 */
#include "Game/Map/Badges/ModelBadges.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

class PrizeShopQuestBadge final : public BaseEventBadge {
public:
    static void Describe(TypeDescription<PrizeShopQuestBadge> type) { type.Base<BaseEventBadge>(); }
};
DESCRIBED_TYPE(PrizeShopQuestBadge, "Tarrowby.PrizeShopQuestBadge")

}
