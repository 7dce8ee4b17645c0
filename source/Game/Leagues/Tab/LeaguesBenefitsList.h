#pragma once

#include "Game/Leagues/Tab/LeaguesBenefitItem.h"

#include "Hostside/Canvas/LayoutGroup.h"
#include "Hostside/Canvas/ScrollView.h"

namespace Tarrowby {

class LeaguesDividerItem;

// A list of what each tier brings, from the top one down, with a line between groups of tiers. It is built once, and
// scrolls to the player's tier whenever it is shown. A panel and a popup derive from it.
class LeaguesBenefitsList {
public:
    virtual ~LeaguesBenefitsList() = default;

    // The last entry with this key, or null.
    const LeaguesBenefitItem::RewardData *GetRewardData(std::string_view key) const;
    void StartScrollToTier();
    // Scrolls once enough frames have passed for the list to have its sizes.
    void ScrollToTier();
    // Opens the popup that explains how points are earned.
    void OnTriggerInfoPopup();

    template <typename Self>
    static void DescribeList(TypeDescription<Self> type);

protected:
    // Null while the leagues are off.
    virtual LeaguesModel *Leagues() const = 0;

    void Build();
    void Clear();
    // Scrolls to the tier again when sizes have changed. Called by the component's OnLateUpdate, since rows and view
    // change over some frames when the screen is turned.
    void FollowSizes();
    void CreateTiersDivider(const std::string &name, const LeaguesBindable::TierInfo &tierInfo);
    void CreateBenefitItem(const LeaguesBindable::TierInfo &data, int32_t tier);

    Ref<Label> title;
    Ref<Label> description;
    std::string titleLocKey = "leagues_benefits_title";
    std::string descLocKey = "leagues_benefits_desc";
    Ref<Transform> scrollContainer;
    Ref<LeaguesBenefitItem> benefitTemplate;
    Ref<LeaguesDividerItem> dividerTemplate;
    std::vector<LeaguesBenefitItem::RewardData> rewardDatas;
    Ref<ScrollView> scrollRect;
    Ref<VerticalLayoutGroup> _verticalLayoutGroup;
    int32_t waitFrameScrolToTier = 1;

    bool initialized = false;
    // All rows of the list from the top down, and for each whether it shows a tier (true) or is a divider.
    std::vector<Ref<SceneObject>> destroyOnHide;
    std::vector<bool> benefitItems;
    int32_t waitFrame = 0;

private:
    // Where the rows begin, where the last one ends, and how much is in view.
    struct Sizes {
        std::vector<float> edges;
        float end = 0;
        float view = 0;

        bool operator==(const Sizes &) const = default;
    };

    Sizes Measure() const;

    // The sizes at the time when the list last scrolled to the tier.
    Sizes placed;
    // Callbacks for later frames are bound to this, so they are dropped if the list ends before.
    Target scrolling;
};

template <typename Self>
void LeaguesBenefitsList::DescribeList(TypeDescription<Self> type) {
    type.template Field<&Self::title>("title")
        .template Field<&Self::description>("description")
        .template Field<&Self::titleLocKey>("titleLocKey")
        .template Field<&Self::descLocKey>("descLocKey")
        .template Field<&Self::scrollContainer>("scrollContainer")
        .template Field<&Self::benefitTemplate>("benefitTemplate")
        .template Field<&Self::dividerTemplate>("dividerTemplate")
        .template Field<&Self::rewardDatas>("rewardDatas")
        .template Field<&Self::scrollRect>("scrollRect")
        .template Field<&Self::_verticalLayoutGroup>("_verticalLayoutGroup")
        .template Field<&Self::waitFrameScrolToTier>("waitFrameScrolToTier")
        .template Method<&Self::OnTriggerInfoPopup>("OnTriggerInfoPopup");
}

}
