/*
 * Declares the two popups that explain the leagues' benefits, each tied to its own configuration
 * type. The first is filled from its own labels and keys, while the second gets its content from
 * LeaguesBenefitsList and supplies that list with the model and the late updates.
 */
#pragma once

#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/Leagues/Popups/LeaguesPopupConfigs.h"
#include "Game/Leagues/Tab/LeaguesBenefitsList.h"

namespace Tarrowby {

// Explains how teams earn points, and how many a win brings at the first, second and third attempt.
class LeaguesTierBenefitsInfoPopup final : public BaseEventPopup<LeaguesTierBenefitsInfoPopupConfig> {
public:
    void Close() override;

    static void Describe(TypeDescription<LeaguesTierBenefitsInfoPopup> type);

protected:
    void OnCreated() override;
    void Initialize() override;
    Norvex::IEventModel *GetEventById(const std::string &id) const override;

private:
    LeaguesModel *Leagues() const;

    Ref<Label> title;
    Ref<Label> instruct_1, instruct_2, instruct_3;
    Ref<Label> attempt_1, attempt_2, attempt_3;
    // Filled in this order from the model's scores by attempts.
    Ref<Label> ribbonAmount_1, ribbonAmount_2, ribbonAmount_3;
    // Must be set before OnCreated, which uses it without a check.
    Ref<Button> continueButton;
    // Initialize translates each key into the label of the matching place, such as instruct1Key
    // into instruct_1.
    std::string titleTranslateKey = "leagues_benefits_info_title";
    std::string instruct1Key = "leagues_benefits_Info_1";
    std::string instruct2Key = "leagues_benefits_Info_2";
    std::string instruct3Key = "leagues_benefits_Info_3";
    std::string attempt1Key = "leagues_info_first_attempt";
    std::string attempt2Key = "leagues_info_second_attempt";
    std::string attempt3Key = "leagues_info_third_attempt";
};

// A popup over the standings with the benefits of all tiers.
class LeaguesTierBenefitsPopup final : public BaseEventPopup<LeaguesTierBenefitsPopupConfig>,
                                       public LeaguesBenefitsList {
public:
    void CleanUp() { Clear(); }

    static void Describe(TypeDescription<LeaguesTierBenefitsPopup> type);

protected:
    void Initialize() override;
    Norvex::IEventModel *GetEventById(const std::string &id) const override;
    // Gives the list its model; null if the popup's model isn't a LeaguesModel.
    LeaguesModel *Leagues() const override;

private:
    // Lets the list's code reach this class's private and protected members.
    friend LeaguesBenefitsList;

    void OnLateUpdate() override { FollowSizes(); }
};

}
