/*
 * Puts the picture of the challenge's airship on a quest badge, using the airship's key as the
 * name of the sprite.
 */
#include "Game/Airships/IAirShipChallengeQuestModel.h"
#include "Game/EventKit/Badges/EventProgressBadges.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

class AirShipChallengeQuestProgressBadge final : public BaseQuestProgressBadge {
public:
    void Refresh() override {
        // With a model of another kind, the image keeps what it showed before.
        if (const auto *challenge = ModelAs<IAirShipChallengeQuestModel>())
            LoadSprite(challenge->AirShipId(), *image);
    }

    static void Describe(TypeDescription<AirShipChallengeQuestProgressBadge> type) {
        type.Base<BaseQuestProgressBadge>().Fields<&AirShipChallengeQuestProgressBadge::image>();
    }

private:
    Ref<Image> image;
};
DESCRIBED_TYPE(AirShipChallengeQuestProgressBadge, "Tarrowby.AirShipChallengeQuestProgressBadge")

}
