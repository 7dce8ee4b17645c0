/*
 * Registers a map badge under its own type name, while its behaviour comes entirely from the base
 * badge.
 */
#include "Game/Map/Badges/ModelBadges.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

class AirshipChallengeQuestBadge final : public BaseEventBadge {
public:
    static void Describe(TypeDescription<AirshipChallengeQuestBadge> type) { type.Base<BaseEventBadge>(); }
};
DESCRIBED_TYPE(AirshipChallengeQuestBadge, "Tarrowby.AirshipChallengeQuestBadge")

}
