#include "Game/Leagues/Popups/LeaguesBenefitsPopups.h"

#include "Game/Leagues/LeaguesModel.h"
#include "Game/Leagues/Tab/LeaguesDividerItem.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

// How to earn points

Norvex::IEventModel *LeaguesTierBenefitsInfoPopup::GetEventById(const std::string &id) const {
    return LeaguesModel::EventOf(id);
}
LeaguesModel *LeaguesTierBenefitsInfoPopup::Leagues() const { return dynamic_cast<LeaguesModel *>(Model()); }

void LeaguesTierBenefitsInfoPopup::OnCreated() {
    BasePopup::OnCreated();
    continueButton->Clicked.Add(Delegate(this, &LeaguesTierBenefitsInfoPopup::Close));
}

void LeaguesTierBenefitsInfoPopup::Initialize() {
    const std::pair<const Ref<Label> &, const std::string &> texts[] = {
        {title, titleTranslateKey}, {instruct_1, instruct1Key}, {instruct_2, instruct2Key}, {instruct_3, instruct3Key},
        {attempt_1, attempt1Key},   {attempt_2, attempt2Key},   {attempt_3, attempt3Key}};
    for (const auto &[label, key] : texts)
        if (label)
            label->SetText(Services::Translation()->Translate(key));

    const std::vector<int32_t> points = Leagues() ? Leagues()->GetConfigScoreByAttempts() : std::vector<int32_t>();
    auto next = points.begin();
    for (const Ref<Label> &label : {ribbonAmount_1, ribbonAmount_2, ribbonAmount_3})
        if (label && next != points.end())
            label->SetText(Format("x{0}", *next++));
    SetComponentsEnabledState(true);
}

void LeaguesTierBenefitsInfoPopup::Close() {
    BasePopup::Close();
    if (Leagues())
        Leagues()->RaiseBenefitsInfoPopupClosed();
}

void LeaguesTierBenefitsInfoPopup::Describe(TypeDescription<LeaguesTierBenefitsInfoPopup> type) {
    using Self = LeaguesTierBenefitsInfoPopup;
    type.Base<BasePopup>()
        .Field<&Self::title>("title")
        .Field<&Self::instruct_1>("instruct_1")
        .Field<&Self::instruct_2>("instruct_2")
        .Field<&Self::instruct_3>("instruct_3")
        .Field<&Self::attempt_1>("attempt_1")
        .Field<&Self::attempt_2>("attempt_2")
        .Field<&Self::attempt_3>("attempt_3")
        .Field<&Self::ribbonAmount_1>("ribbonAmount_1")
        .Field<&Self::ribbonAmount_2>("ribbonAmount_2")
        .Field<&Self::ribbonAmount_3>("ribbonAmount_3")
        .Field<&Self::continueButton>("continueButton")
        .Field<&Self::titleTranslateKey>("titleTranslateKey")
        .Field<&Self::instruct1Key>("instruct1Key")
        .Field<&Self::instruct2Key>("instruct2Key")
        .Field<&Self::instruct3Key>("instruct3Key")
        .Field<&Self::attempt1Key>("attempt1Key")
        .Field<&Self::attempt2Key>("attempt2Key")
        .Field<&Self::attempt3Key>("attempt3Key");
}
DESCRIBED_TYPE(LeaguesTierBenefitsInfoPopup, "Tarrowby.LeaguesTierBenefitsInfoPopup")

// What the tiers bring

Norvex::IEventModel *LeaguesTierBenefitsPopup::GetEventById(const std::string &id) const {
    return LeaguesModel::EventOf(id);
}
LeaguesModel *LeaguesTierBenefitsPopup::Leagues() const { return dynamic_cast<LeaguesModel *>(Model()); }

void LeaguesTierBenefitsPopup::Initialize() {
    if (initialized)
        return StartScrollToTier();
    if (Leagues())
        return Build();
    if (Norvex::ILogProvider *log = Services::GetLogger<LeaguesTierBenefitsPopup>().Error())
        log->Log("LeaguesModel invalid!");
}

void LeaguesTierBenefitsPopup::Describe(TypeDescription<LeaguesTierBenefitsPopup> type) {
    type.Base<BasePopup>();
    DescribeList(type);
}
DESCRIBED_TYPE(LeaguesTierBenefitsPopup, "Tarrowby.LeaguesTierBenefitsPopup")

}
