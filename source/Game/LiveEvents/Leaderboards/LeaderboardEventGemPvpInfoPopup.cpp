/*
 * Fills a popup that explains a ranking in three steps, each with a text and a picture, and adds
 * an optional hint and effect below them. The texts come from the progress coordinator and the
 * pictures and prefabs from its view data. InfoPopup::Initialize instantiates the hint's prefab
 * and hands the coordinator to its container, which sets up the description first and the picture
 * second. The subclasses replace these steps and test the coordinator's concrete type to see what
 * they can show. What Initialize instantiates is destroyed again in OnHideComplete.
 */
#include "Game/LiveEvents/Leaderboards/LeaderboardEventGemPvpInfoPopup.h"

#include "Game/EventKit/Coordinators/LeaderboardProgressCoordinators.h"
#include "Game/EventKit/Streaks/StandardizedMultiplierProgressionBarView.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;
using InfoPopup = LeaderboardEventGemPvpInfoPopup;
using BottomContainer = LeaderboardEventGemPvpInfoBottomContainer;
using StreakContainer = LeaderboardMultiplierGemPvpInfoBottomContainer;
using CakeContainer = RainbowCakeLeaderboardGemPvpInfoBottomContainer;

// --- Title and steps ---

void InfoPopup::Initialize() {
    const LeaderboardEventGemPvpModel &model = *EventModel();
    titleText->SetText(Services::Translation()->Translate(model.LeaderboardTitleKey()));
    auto *coordinator = model.TryGetLeaderboardProgressCoordinator();
    // The title is set before this test, so a ranking without a coordinator or view data still
    // gets its title, while the steps keep what they held.
    const LeaderboardEventGemPvpProgressViewData *look = coordinator ? coordinator->TryGetViewData() : nullptr;
    if (!look)
        return;
    infoOneText->SetText(coordinator->GetInfoContainerOneText());
    infoTwoText->SetText(coordinator->GetInfoContainerTwoText());
    infoThreeText->SetText(coordinator->GetInfoContainerThreeText());
    infoOneImage->SetSprite(look->InfoOneSprite.Get());
    infoTwoImage->SetSprite(look->InfoTwoSprite.Get());
    infoThreeImage->SetSprite(look->InfoThreeSprite.Get());
    // The prefab is optional, but if there is one it must carry a BottomContainer or a subclass,
    // since the component is used without a test.
    if (look->InfoBottomContainerObj) {
        instantiatedBottomContainer = Instantiate(look->InfoBottomContainerObj.Get(), bottomContainerParent.Get());
        instantiatedBottomContainer->GetComponent<BottomContainer>()->Initialize(*coordinator);
    }
    if (look->InfoVfxObj)
        instantiatedInfoVfx = Instantiate(look->InfoVfxObj.Get(), infoVfxParent.Get());
}

void InfoPopup::OnHideComplete() {
    // Each reference is set to null before its object is destroyed, so a second call finds nothing
    // to destroy, and a null reference is skipped.
    for (Ref<SceneObject> *made : {&instantiatedBottomContainer, &instantiatedInfoVfx})
        if (const Ref<SceneObject> object = std::exchange(*made, nullptr))
            Destroy(object.Get());
    LeaderboardEventGemPvpPopup::OnHideComplete();
}

// --- The hint below the steps ---

void BottomContainer::Initialize(ILeaderboardEventGemPvpProgressCoordinator &coordinator) {
    SetupProgressDescription(coordinator);
    SetupProgressImage(coordinator);
}

void BottomContainer::SetupProgressDescription(ILeaderboardEventGemPvpProgressCoordinator &coordinator) {
    // An empty text hides the label's whole object. A later text that isn't empty switches it on
    // again.
    const std::string text = coordinator.GetInfoContainerFourText();
    descriptionText->SetText(text);
    descriptionText->Host()->SetActive(!text.empty());
}

// The plain hint takes nothing from the coordinator and just shows its object. Subclasses use the
// coordinator to fill theirs.
void BottomContainer::SetupProgressImage(ILeaderboardEventGemPvpProgressCoordinator &) {
    progressObject->SetActive(true);
}

// Switches on the object through the base class, then starts the bar. With a coordinator that
// doesn't count wins in a row, the bar isn't touched.
void StreakContainer::SetupProgressImage(ILeaderboardEventGemPvpProgressCoordinator &coordinator) {
    LeaderboardEventGemPvpInfoBottomContainer::SetupProgressImage(coordinator);
    if (auto *streak = dynamic_cast<LeaderboardMultiplierWinStreakProgressCoordinator *>(&coordinator))
        multiplierBar->InitializeAndAnimateInfo(*streak);
}

// The coordinator if it has a gift to give, else null.
static const LeaderboardBreakerEffectProgressCoordinator *
GiftOf(const ILeaderboardEventGemPvpProgressCoordinator &coordinator) {
    // A gift needs all three parts: with a name and a key but a duration of 0 seconds, the result
    // is null. Both steps of CakeContainer ask here, so the text and the picture agree on whether
    // there is a gift.
    const auto *breakers = dynamic_cast<const LeaderboardBreakerEffectProgressCoordinator *>(&coordinator);
    const bool hasGift = breakers && !breakers->StartRewardName().empty() && !breakers->StartRewardKey().empty() &&
                         breakers->StartRewardDurationSeconds() > 0;
    return hasGift ? breakers : nullptr;
}

// Without a gift the description is hidden even if the coordinator has a text for it. With a gift
// the base class still hides an empty text.
void CakeContainer::SetupProgressDescription(ILeaderboardEventGemPvpProgressCoordinator &coordinator) {
    if (GiftOf(coordinator))
        LeaderboardEventGemPvpInfoBottomContainer::SetupProgressDescription(coordinator);
    else
        descriptionText->Host()->SetActive(false);
}

// Hides the object first and shows it only once the icon is there, so that no empty picture
// appears. It stays hidden if there is no gift, no strategy for the gift's key or no icon.
void CakeContainer::SetupProgressImage(ILeaderboardEventGemPvpProgressCoordinator &coordinator) {
    progressObject->SetActive(false);
    const auto *gift = GiftOf(coordinator);
    const IRewardStrategy *strategy = gift ? ServiceRef<IRewardService>()->GetReward(gift->StartRewardKey()) : nullptr;
    if (!strategy)
        return;
    Services::Asset()->Load<Sprite>(strategy->GetAsset("icon"))->WithValue({this, [this](const Ref<Sprite> &icon) {
                                                                                if (!icon)
                                                                                    return;
                                                                                // The sprite is set before the object is switched
                                                                                // on, and both happen in the callback since the icon
                                                                                // may arrive after this method has returned.
                                                                                startRewardImage->SetSprite(icon.Get());
                                                                                progressObject->SetActive(true);
                                                                            }});
}

void BottomContainer::Describe(TypeDescription<LeaderboardEventGemPvpInfoBottomContainer> type) {
    type.Base<Component>().Fields<&BottomContainer::descriptionText, &BottomContainer::progressObject>();
}
void StreakContainer::Describe(TypeDescription<LeaderboardMultiplierGemPvpInfoBottomContainer> type) {
    // Adds just the subclass's own field. The inherited descriptionText and progressObject are
    // listed by the base type.
    type.Base<LeaderboardEventGemPvpInfoBottomContainer>().Fields<&StreakContainer::multiplierBar>();
}
void CakeContainer::Describe(TypeDescription<RainbowCakeLeaderboardGemPvpInfoBottomContainer> type) {
    type.Base<LeaderboardEventGemPvpInfoBottomContainer>().Fields<&CakeContainer::startRewardImage>();
}
// Lists the references that the popup reads but doesn't set itself. The two instantiated objects
// are left out, since they exist only between Initialize and OnHideComplete.
void InfoPopup::Describe(TypeDescription<LeaderboardEventGemPvpInfoPopup> type) {
    type.Base<LeaderboardEventGemPvpPopup>()
        .Fields<&InfoPopup::titleText, &InfoPopup::infoOneText, &InfoPopup::infoTwoText, &InfoPopup::infoThreeText,
                &InfoPopup::infoOneImage, &InfoPopup::infoTwoImage, &InfoPopup::infoThreeImage,
                &InfoPopup::infoVfxParent, &InfoPopup::bottomContainerParent>()
        .Methods<&InfoPopup::OnLeaderboardEventGemPvpInfoShowComplete>();
}
DESCRIBED_TYPE(LeaderboardEventGemPvpInfoBottomContainer, "Tarrowby.LeaderboardEventGemPvpInfoBottomContainer")
DESCRIBED_TYPE(LeaderboardMultiplierGemPvpInfoBottomContainer,
               "Tarrowby.LeaderboardMultiplierGemPvpInfoBottomContainer")
DESCRIBED_TYPE(RainbowCakeLeaderboardGemPvpInfoBottomContainer,
               "Tarrowby.RainbowCakeLeaderboardGemPvpInfoBottomContainer")
DESCRIBED_TYPE(LeaderboardEventGemPvpInfoPopup, "Tarrowby.LeaderboardEventGemPvpInfoPopup")

}
