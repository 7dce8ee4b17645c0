/*
 * Adds the player's place in a competition to an event banner. Setup lets the base class take the
 * layout first and then demands a model with the competition's interface. Bind reads the place
 * through OwnRank and builds the text from translated keys. A rank of 0 stands for each case
 * without a place to show, and then the rank's parent object is hidden.
 */
#include "Game/EventKit/Pvp/IBasicPVPModel.h"
#include "Game/Welcome/WelcomeFeaturedEvent.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// The banner of a competition on the welcome screen, with the player's place.
class WelcomeFeaturedPvpEvent final : public WelcomeFeaturedEvent {
    using Self = WelcomeFeaturedPvpEvent;

public:
    void Setup(WelcomeFeaturedItemLayout &layout) override {
        WelcomeFeaturedEvent::Setup(layout);
        RequireModel<IBasicPVPModel>();
    }

    void Bind() override {
        WelcomeFeaturedEvent::Bind();
        const int32_t rank = OwnRank();
        if (rank > 0 && rankText && !leaderboardNumberTextKeys.empty()) {
            const auto texts = Services::Translation();
            // Limits the rank to the number of keys, then steps down to an index: with the four
            // default keys, rank 2 gives index 1, while ranks 4 and 57 both give 3. The condition
            // above keeps the subtraction from wrapping below zero.
            const size_t key = std::min(size_t(rank), leaderboardNumberTextKeys.size()) - 1;
            // The ordinal is translated first, as it is the argument of the text around it.
            rankText->SetText(
                texts->Translate(leaderboardPlaceTextKey, texts->Translate(leaderboardNumberTextKeys[key], rank)));
        }
        // Stands outside the condition above, so that a reused banner also hides the place of an
        // earlier event.
        if (rankParent)
            rankParent->SetActive(rank > 0);
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<WelcomeFeaturedEvent>()
            .Fields<&Self::rankParent, &Self::rankText, &Self::leaderboardNumberTextKeys,
                    &Self::leaderboardPlaceTextKey>();
    }

private:
    // 0 if the player has no rank, or none that is to be shown.
    int32_t OwnRank() const {
        auto *competition = ModelAs<IBasicPVPModel>();
        const IBasicPVPModel::ItemData *own =
            competition && competition->DisplayRankOnFeaturedBanner() ? competition->LocalItem() : nullptr;
        return own ? own->curData.rank : 0;
    }

    Ref<SceneObject> rankParent;
    Ref<Label> rankText;
    // The last key serves all further places.
    std::vector<std::string> leaderboardNumberTextKeys{"leaderboard_ordinal_1", "leaderboard_ordinal_2",
                                                       "leaderboard_ordinal_3", "leaderboard_ordinal_n"};
    std::string leaderboardPlaceTextKey = "leaderboard_place";
};
DESCRIBED_TYPE(WelcomeFeaturedPvpEvent, "Tarrowby.WelcomeFeaturedPvpEvent")

}
