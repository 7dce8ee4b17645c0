/*
 * Fills the popup at the event's end with a text and a button that follow from two questions to
 * the model: has the group reached its goal, and has the player given enough. Setup does all the
 * work when the popup gets its model, and the text keys and button widths are described fields
 * with defaults.
 */
#include "Game/EventKit/Pvp/PVPComponents.h"
#include "Game/LiveEvents/CommonTreasure/TeamworkTreasurePVPModel.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Tells at the event's end whether the team has filled its chest, and whether the player has given enough for a share.
class TeamworkTreasurePVPEndEventStateBinder final : public PVPPopupComponent {
public:
    void Setup(Norvex::IEventModel *const &model) override {
        PVPPopupComponent::Setup(model);
        const auto *treasure = ModelAs<TeamworkTreasurePVPModel>();
        // A model of another kind leaves the texts as they are.
        if (!treasure)
            return;
        const bool hasTeamWon = treasure->TeamEarnedReward();
        const bool hasPrize = treasure->UserEarnedReward();
        const auto translation = Norvex::Services::Translation();
        // The team's result comes first: if it has failed, the player's own share doesn't change
        // the text. If a share needs 10 pieces, a winning team's member with 12 sees the win text,
        // and one with 7 the text that names the 10.
        descriptionText->SetText(!hasTeamWon ? translation->Translate(outOfTimeTextKey)
                                 : hasPrize  ? translation->Translate(teamWinTextKey)
                                            : translation->Translate(noShareTextKey, treasure->RewardEligibleAmount()));
        // The button looks at the player's share alone, so it can offer a claim even when the team
        // has failed.
        buttonText->SetText(translation->Translate(hasPrize ? claimRewardTextkey : continueTextKey));
        // The resizing is optional, while both labels must be set.
        if (buttonRectTransform)
            buttonRectTransform->SetSize(RectTransform::Axis::Horizontal,
                                         hasPrize ? wideButtonWidth : defaultButtonWidth);
    }
    static void Describe(TypeDescription<TeamworkTreasurePVPEndEventStateBinder> type) {
        using Self = TeamworkTreasurePVPEndEventStateBinder;
        type.Base<PVPPopupComponent>()
            .Fields<&Self::descriptionText, &Self::buttonText, &Self::buttonRectTransform, &Self::defaultButtonWidth,
                    &Self::wideButtonWidth, &Self::outOfTimeTextKey, &Self::teamWinTextKey, &Self::noShareTextKey,
                    &Self::continueTextKey, &Self::claimRewardTextkey>();
    }

private:
    Ref<Label> descriptionText;
    Ref<Label> buttonText;
    Ref<RectTransform> buttonRectTransform;
    float defaultButtonWidth = 320;
    float wideButtonWidth = 420;
    std::string outOfTimeTextKey = "lb_cooperative_team_loss_body";
    std::string teamWinTextKey = "lb_cooperative_team_win_body";
    // The text's {0} is the amount that a player must give for a share.
    std::string noShareTextKey = "lb_cooperative_team_win_no_share_body";
    std::string continueTextKey = "continue";
    std::string claimRewardTextkey = "claim_reward";
};
DESCRIBED_TYPE(TeamworkTreasurePVPEndEventStateBinder, "Tarrowby.TeamworkTreasurePVPEndEventStateBinder")

}
