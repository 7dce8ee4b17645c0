/*
 * Builds the rows of the benefits list, from the highest tier down, and scrolls to the team's
 * tier. Build fills destroyOnHide and benefitItems side by side and then starts the scroll, which
 * waits some frames before it measures the rows. FollowSizes compares new measurements with those
 * of the last scroll and repeats it when they differ. Clear drops the rows, so that the next Build
 * starts from nothing.
 */
#include "Game/Leagues/Tab/LeaguesBenefitsList.h"

#include "Game/Leagues/LeaguesModel.h"
#include "Game/Leagues/LeaguesSwitches.h"
#include "Game/Leagues/Popups/LeaguesPopupConfigs.h"
#include "Game/Leagues/Tab/LeaguesDividerItem.h"
#include "Game/UI/Scrolling/RowEdges.h"
#include "Game/UI/Scrolling/ScrollRectUtil.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using Norvex::Services;

const LeaguesBenefitItem::RewardData *LeaguesBenefitsList::GetRewardData(std::string_view key) const {
    // Searches from the back, so the last of several entries with the same key wins. The pointer
    // refers into rewardDatas and is valid only while that list stays unchanged.
    const auto found = std::find_if(rewardDatas.rbegin(), rewardDatas.rend(),
                                    [&](const LeaguesBenefitItem::RewardData &data) { return data.key == key; });
    return found == rewardDatas.rend() ? nullptr : &*found;
}

void LeaguesBenefitsList::Build() {
    // The caller must have checked that Leagues() is not null.
    const LeaguesModel &leagues = *Leagues();
    const auto texts = Services::Translation();
    if (title)
        title->SetText(texts->Translate(titleLocKey));
    if (description)
        description->SetText(texts->Translate(descLocKey));

    // The first tier met of the current group. Its name and colours go to the divider below the
    // group.
    std::optional<LeaguesBindable::TierInfo> group;
    for (int32_t tier = int32_t(leagues.LeaguesTiersConfigData().Count()) - 1; tier >= 0; --tier) {
        const auto info = leagues.LeaguesBindable() ? leagues.LeaguesBindable()->CreateTierInfo(tier) : std::nullopt;
        if (!info)
            continue;
        // The divider is added when the next group begins: for Gold, Gold, Silver, one named Gold
        // goes before Silver. The last group gets none.
        if (group && info->tierShortName != group->tierShortName)
            CreateTiersDivider(group->tierShortName, *group);
        if (!group || info->tierShortName != group->tierShortName)
            group = info;
        CreateBenefitItem(*info, tier);
    }
    initialized = true;
    StartScrollToTier();
}

void LeaguesBenefitsList::Clear() {
    // The member is emptied before the first row is destroyed. A scroll that is still waiting then
    // finds no rows and does nothing.
    for (const Ref<SceneObject> &item : std::exchange(destroyOnHide, {}))
        Destroy(item);
    benefitItems.clear();
    initialized = false;
}

void LeaguesBenefitsList::FollowSizes() {
    // A scroll that is still waiting will measure anyway. The padding set by a scroll is not part
    // of the measurement, so it doesn't set off another one.
    if (initialized && waitFrame == 0 && Measure() != placed)
        ScrollToTier();
}

void LeaguesBenefitsList::CreateTiersDivider(const std::string &name, const LeaguesBindable::TierInfo &tierInfo) {
    LeaguesDividerItem *divider = Instantiate(dividerTemplate, scrollContainer.Get());
    divider->Initialize(name);
    divider->SetImageBackgroundColor(tierInfo.tierColor);
    divider->SetTextColor(tierInfo.tierFontMaterial.Get());
    destroyOnHide.emplace_back(divider->Host());
    // Must be added together with the row, since both lists share their indices.
    benefitItems.push_back(false);
}

void LeaguesBenefitsList::CreateBenefitItem(const LeaguesBindable::TierInfo &data, int32_t tier) {
    LeaguesBenefitItem *item = Instantiate(benefitTemplate, scrollContainer.Get());
    item->Initialize(Leagues(), data, tier);
    destroyOnHide.emplace_back(item->Host());
    benefitItems.push_back(true);
}

void LeaguesBenefitsList::StartScrollToTier() {
    waitFrame = waitFrameScrolToTier;
    ScrollToTier();
}

void LeaguesBenefitsList::ScrollToTier() {
    // With a wait of 1, the first call only schedules the next one, which then scrolls. With 0 it
    // scrolls at once.
    if (waitFrame > 0) {
        --waitFrame;
        Services::Async()->OnNextFrame({&scrolling, [this] { ScrollToTier(); }});
        return;
    }
    const LeaguesModel *leagues = Leagues();
    if (!leagues)
        return;
    placed = Measure();
    if (placed.edges.empty())
        return;
    size_t own = 0;
    // The first benefit row counts as tier MAX_TIER - 1 and each further one as one lower.
    // Dividers don't count, because the check of benefitItems comes before the decrement. Without
    // a match, the first row is the target.
    int32_t tier = LeaguesSwitches::Get().MAX_TIER - 1;
    for (size_t i = 0; i < benefitItems.size(); ++i) {
        if (benefitItems[i] && tier-- == leagues->LeaguesTier())
            own = i;
    }
    const auto &[edges, end, view] = placed;
    const float above = ScrollToRow(own, edges, end, view);
    LayoutPadding padding = _verticalLayoutGroup->Padding();
    // Fills the view below the last row, so that the target can be scrolled to even near the end.
    // With a view of 800, an end of 1000 and 500 above, 500 remain and the padding is 300.
    padding.bottom = std::max(0, Math::RoundToInt(view - (end - above)));
    _verticalLayoutGroup->SetPadding(padding);
    // Scrolls to the team's tier. Then stops the view, which may have begun to roll back to its end while the sizes
    // changed.
    ScrollRectUtil::SetScrollHeightOffset(above, scrollRect->Viewport(), _verticalLayoutGroup.Get(),
                                          {&scrolling, [this] { scrollRect->StopMovement(); }});
}

LeaguesBenefitsList::Sizes LeaguesBenefitsList::Measure() const {
    Sizes sizes;
    // Heights of 100, 40 and 100 give edges of 0, 100 and 140, and an end of 240. The spacing of
    // the layout group isn't counted.
    for (const Ref<SceneObject> &row : destroyOnHide) {
        sizes.edges.push_back(sizes.end);
        sizes.end += static_cast<const RectTransform *>(row->GetTransform())->Height();
    }
    sizes.view = scrollRect->Viewport()->Height();
    return sizes;
}

void LeaguesBenefitsList::OnTriggerInfoPopup() {
    if (!Leagues())
        return;
    const auto config = std::make_shared<LeaguesTierBenefitsInfoPopupConfig>();
    config->ID = Leagues()->Id();
    Services::Popup()->DisplayImmediate(config);
}

}
