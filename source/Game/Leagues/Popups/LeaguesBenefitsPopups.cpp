/*
 * Fills two popups about the leagues' benefits: one with instructions and the points for each
 * attempt, the other with the list of tiers. Both find their model by id through
 * LeaguesModel::EventOf and cast it in Leagues(), which gives null for a model of another kind, so
 * its callers check the result. The first popup sets its labels anew at each Initialize, while the
 * second doesn't build its list again once it is initialized.
 */
#include "Game/Leagues/Popups/LeaguesBenefitsPopups.h"

#include "Game/Leagues/LeaguesModel.h"
#include "Game/Leagues/Tab/LeaguesDividerItem.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

// --- How to earn points ---

Norvex::IEventModel *LeaguesTierBenefitsInfoPopup::GetEventById(const std::string &id) const {
    return LeaguesModel::EventOf(id);
}
LeaguesModel *LeaguesTierBenefitsInfoPopup::Leagues() const { return dynamic_cast<LeaguesModel *>(Model()); }

void LeaguesTierBenefitsInfoPopup::OnCreated() {
    BasePopup::OnCreated();
    continueButton->Clicked.Add(Delegate(this, &LeaguesTierBenefitsInfoPopup::Close));
}

void LeaguesTierBenefitsInfoPopup::Initialize() {
    // The pairs hold references to the members, so nothing is copied. A label that isn't set is
    // skipped.
    const std::pair<const Ref<Label> &, const std::string &> texts[] = {
        {title, titleTranslateKey}, {instruct_1, instruct1Key}, {instruct_2, instruct2Key}, {instruct_3, instruct3Key},
        {attempt_1, attempt1Key},   {attempt_2, attempt2Key},   {attempt_3, attempt3Key}};
    for (const auto &[label, key] : texts)
        if (label)
            label->SetText(Services::Translation()->Translate(key));

    // Without a model the list is empty and the labels keep their texts. With all three labels set
    // and the scores 3 and 2, they show x3 and x2, and the third stays as it is.
    const std::vector<int32_t> points = Leagues() ? Leagues()->GetConfigScoreByAttempts() : std::vector<int32_t>();
    auto next = points.begin();
    for (const Ref<Label> &label : {ribbonAmount_1, ribbonAmount_2, ribbonAmount_3})
        if (label && next != points.end())
            label->SetText(Format("x{0}", *next++));
    SetComponentsEnabledState(true);
}

void LeaguesTierBenefitsInfoPopup::Close() {
    BasePopup::Close();
    // The model is told after the base's Close has run.
    if (Leagues())
        Leagues()->RaiseBenefitsInfoPopupClosed();
}

void LeaguesTierBenefitsInfoPopup::Describe(TypeDescription<LeaguesTierBenefitsInfoPopup> type) {
    using Self = LeaguesTierBenefitsInfoPopup;
    type.Base<BasePopup>()
        .Fields<&Self::title, &Self::instruct_1, &Self::instruct_2, &Self::instruct_3, &Self::attempt_1,
                &Self::attempt_2, &Self::attempt_3, &Self::ribbonAmount_1, &Self::ribbonAmount_2, &Self::ribbonAmount_3,
                &Self::continueButton, &Self::titleTranslateKey, &Self::instruct1Key, &Self::instruct2Key,
                &Self::instruct3Key, &Self::attempt1Key, &Self::attempt2Key, &Self::attempt3Key>();
}
DESCRIBED_TYPE(LeaguesTierBenefitsInfoPopup, "Tarrowby.LeaguesTierBenefitsInfoPopup")

// --- What the tiers bring ---

Norvex::IEventModel *LeaguesTierBenefitsPopup::GetEventById(const std::string &id) const {
    return LeaguesModel::EventOf(id);
}
LeaguesModel *LeaguesTierBenefitsPopup::Leagues() const { return dynamic_cast<LeaguesModel *>(Model()); }

void LeaguesTierBenefitsPopup::Initialize() {
    // Once initialized is set, a further call only scrolls to the tier.
    if (initialized)
        return StartScrollToTier();
    if (Leagues())
        return Build();
    Services::GetLogger<LeaguesTierBenefitsPopup>().Error("LeaguesModel invalid!");
}

void LeaguesTierBenefitsPopup::Describe(TypeDescription<LeaguesTierBenefitsPopup> type) {
    type.Base<BasePopup>();
    DescribeList(type);
}
DESCRIBED_TYPE(LeaguesTierBenefitsPopup, "Tarrowby.LeaguesTierBenefitsPopup")

}
