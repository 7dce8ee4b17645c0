/*
 * Shows how the season ended for the team and, when the tier has changed, sends its badge flying
 * to the standings as the popup closes. The popup hands its configuration and a tier to
 * LeaguesTierPopupHelper, which sets the texts and the badge. A change popup starts with the old
 * tier, and TierChangeAnimEvent shows the new one. Its Close starts the flight, which needs the
 * leaderboardBindable that Initialize has set. OnHideComplete, which the badge's arrival can call
 * too, tells the model that the popup is gone.
 */
#include "Game/Leagues/Popups/LeaguesTierPopups.h"

#include "Game/Leagues/LeaguesModel.h"
#include "Game/Leagues/Tab/LeaguesLeaderboardBindable.h"

#include "Engine/UI/Screens/CanvasOverlay.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// --- Texts and tier icon ---

void LeaguesTierPopupHelper::SetListenerContinueOnClick(const Action &affirmative) {
    AddOnce(continueButton->Clicked, affirmative);
}

// A motion outside the list gives an empty key instead of a read past the end; motion 1 gives the
// second key.
static std::string KeyOfMotion(const std::vector<std::string> &keys, int32_t motion) {
    return motion >= 0 && motion < std::ssize(keys) ? keys[motion] : "";
}

void LeaguesTierPopupHelper::Initialize(const LeaguesTierBasePopupConfig &config,
                                        const std::optional<LeaguesBindable::TierInfo> &tierInfo) {
    const auto texts = Services::Translation();
    const auto show = [](const Ref<Label> &label, const std::string &text) {
        if (label)
            label->SetText(text);
    };
    show(title, texts->Translate(KeyOfMotion(titleTranslateKey, config.motion)));
    show(description, texts->Translate(KeyOfMotion(descriptionTranslateKey, config.motion), config.rank));
    show(teamName, texts->Translate(yourTeamTranslateKey) + "\n" + config.teamName + "\n" +
                       texts->Translate(KeyOfMotion(motionTierTranslateKey, config.motion), config.tierName));
    // The texts are set by now, so without a tier only the badge is left as it was.
    if (!tierInfo)
        return;

    // The flying copy gets the same number, material and color as the badge, so that the swap in
    // TweenTierIcon isn't noticed.
    for (const Ref<Label> &number : {tier, tweenTierIconNumber}) {
        show(number, tierInfo->tierRank);
        if (number)
            number->SetSharedMaterial(tierInfo->tierFontMaterial.Get());
    }
    for (const Ref<Image> &badge : {tierIcon, tweenTierIconBackground})
        if (badge)
            badge->SetColor(tierInfo->tierColor);
    // Undoes the swap of an earlier flight.
    if (imageContainer)
        imageContainer->SetActive(true);
    if (tweenTierIcon)
        tweenTierIcon->SetActive(false);
}

void LeaguesTierPopupHelper::TweenTierIcon() {
    Transform *destination = leaderboardBindable ? leaderboardBindable->GetTierIconTweenDestination() : nullptr;
    // Checked before anything is changed: without these parts there is no flight, and the badge
    // stays in its place.
    if (!tierIconTweener || tierIconTweener->motionGroups.empty() || !destination || !tweenTierIcon)
        return;
    // The copy is put where the badge is before the one is hidden and the other shown.
    tweenTierIcon->GetTransform()->SetPosition(tierIcon->GetTransform()->Position());
    imageContainer->SetActive(false);
    tweenTierIcon->SetActive(true);
    if (const ServiceRef<Norvex::CanvasOverlay> overlay; overlay)
        overlay->HideOverlay();

    Norvex::MotionGroup &flight = tierIconTweener->motionGroups.front();
    flight.groupDestination = destination;
    Norvex::MotionController::UpdateDestination(flight);
    // Using assign replaces earlier calls, so that one arrival isn't reported twice. The method is
    // given by name, which must match the one in Describe.
    flight.tweenEvents.tweenEndEvent.assign({WiredCall(this, "OnTierIconArrived")});
    tierIconTweener->TweenSingleMotionGroup(0);
}

void LeaguesTierPopupHelper::OnTierIconArrived() {
    if (leaderboardBindable && leaderboardBindable->TierContainerAnimComponent())
        leaderboardBindable->TierContainerAnimComponent()->Play();
    // If the popup is still hiding, the arrival completes that; for a LeaguesTierPopup this leads
    // to RaiseEndCyclePopupClosed.
    if (popup && popup->Hiding())
        popup->OnHideComplete();
}

void LeaguesTierPopupHelper::Describe(TypeDescription<LeaguesTierPopupHelper> type) {
    using Self = LeaguesTierPopupHelper;
    type.Base<Component>()
        .Fields<&Self::title, &Self::description, &Self::teamName, &Self::tier, &Self::tierIcon, &Self::imageContainer,
                &Self::tweenTierIcon, &Self::tweenTierIconBackground, &Self::tweenTierIconNumber,
                &Self::tierIconTweener, &Self::continueButton, &Self::titleTranslateKey, &Self::descriptionTranslateKey,
                &Self::motionTierTranslateKey, &Self::yourTeamTranslateKey>()
        .Method<&Self::OnTierIconArrived>("OnTierIconArrived");
}

// --- The popups ---

void LeaguesTierPopup::OnCreated() {
    BasePopup::OnCreated();
    // The helper must be on the popup's own object, as it is used without a check from here on.
    leaguesTierPopupHelper = GetComponent<LeaguesTierPopupHelper>();
    leaguesTierPopupHelper->SetListenerContinueOnClick(Delegate(this, &LeaguesTierPopup::Affirmative));
}

Norvex::IEventModel *LeaguesTierPopup::GetEventById(const std::string &id) const { return LeaguesModel::EventOf(id); }
LeaguesModel *LeaguesTierPopup::achieveModel() const { return dynamic_cast<LeaguesModel *>(Model()); }

void LeaguesTierPopup::Initialize() {
    ShowTier(FirstTier());
    const LeaguesBindable *tab = achieveModel() ? achieveModel()->LeaguesBindable() : nullptr;
    leaguesTierPopupHelper->leaderboardBindable = tab ? tab->LeaguesLeaderboardBindable() : nullptr;
}

// Runs the helper's whole Initialize, so the texts are set again too. At a promotion to tier 5 it
// is called with 4 first and with 5 from TierChangeAnimEvent.
void LeaguesTierPopup::ShowTier(int32_t tier) {
    const LeaguesBindable *tab = achieveModel() ? achieveModel()->LeaguesBindable() : nullptr;
    leaguesTierPopupHelper->Initialize(Config(), tab ? tab->CreateTierInfo(tier) : std::nullopt);
}

void LeaguesTierPopup::OnHideComplete() {
    BasePopup::OnHideComplete();
    if (LeaguesModel *leagues = achieveModel())
        leagues->RaiseEndCyclePopupClosed();
}

void LeaguesTierChangePopup::Close() {
    // The flight starts before the base's Close, while the badge is still in place to take off
    // from.
    leaguesTierPopupHelper->TweenTierIcon();
    LeaguesTierPopup::Close();
}

void LeaguesTierPopup::Describe(TypeDescription<LeaguesTierPopup> type) { type.Base<BasePopup>(); }
void LeaguesTierMaintainPopup::Describe(TypeDescription<LeaguesTierMaintainPopup> type) {
    type.Base<LeaguesTierPopup>();
}
void LeaguesTierChangePopup::Describe(TypeDescription<LeaguesTierChangePopup> type) {
    type.Base<LeaguesTierPopup>().Methods<&LeaguesTierChangePopup::TierChangeAnimEvent>();
}
void LeaguesTierPromotePopup::Describe(TypeDescription<LeaguesTierPromotePopup> type) {
    type.Base<LeaguesTierChangePopup>();
}
void LeaguesTierDemotePopup::Describe(TypeDescription<LeaguesTierDemotePopup> type) {
    type.Base<LeaguesTierChangePopup>();
}
// LeaguesTierPopup and LeaguesTierChangePopup serve as bases and aren't named here.
DESCRIBED_TYPE(LeaguesTierPopupHelper, "Tarrowby.LeaguesTierPopupHelper")
DESCRIBED_TYPE(LeaguesTierMaintainPopup, "Tarrowby.LeaguesTierMaintainPopup")
DESCRIBED_TYPE(LeaguesTierPromotePopup, "Tarrowby.LeaguesTierPromotePopup")
DESCRIBED_TYPE(LeaguesTierDemotePopup, "Tarrowby.LeaguesTierDemotePopup")

}
