/*
 * Builds a debug page that lists the sliders with their counters and, when the menu closes, forces
 * the ticked ones to play. BindOrGenerateUI resets the switches and ticks; AddSliderItems fills
 * sliderIds and makes a row for each id, and the callbacks of the rows keep the ticks in selected.
 * On closing, TriggerSelectedSliders hands the ticked ids to the manager in the order of
 * sliderIds. The manager is looked up anew for each use, so no pointer to it is kept between
 * callbacks.
 */
#include "Game/Map/BadgeConfigs.h"
#include "Game/Map/Badges/BadgeManager.h"
#include "Game/Map/Badges/BadgeSliderManager.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"
#include "Game/UI/RegisteredUIComponent.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Hostside/Canvas/Layout.h"

#include <set>

namespace Tarrowby {

// The notices that slide out of the map's badges. Those that are ticked play once the menu has closed.
class MapBadgeSliderWidget final : public AbstractDebugMenuWidget {
public:
    void BindOrGenerateUI(DebugForm &page) override;

    static void Describe(TypeDescription<MapBadgeSliderWidget> type) {
        type.Base<AbstractDebugMenuWidget>().Mark(DebugMenuWidgetAttribute{"UI/BadgeSliders"});
    }

protected:
    void OnDebugMenuClosed() override { TriggerSelectedSliders(); }

private:
    // Null unless the map's screen is there.
    static BadgeSliderManager *SliderManager();
    static bool IsAvailable(std::string_view sliderId);
    void AddSliderItems(const DebugForm &list);
    void SelectAllSliders();
    void DeselectAllSliders() { selected.clear(); }
    void TriggerSelectedSliders();

    bool availableOnly = true;
    bool forceWithLimit = false;
    // The sliders that the debug menu lists, the highest priority first.
    std::vector<std::string> sliderIds;
    // Holds only membership: the set sorts its ids alphabetically, so the playing order is taken
    // from sliderIds.
    std::set<std::string> selected;
};
DESCRIBED_TYPE(MapBadgeSliderWidget, "Tarrowby.MapBadgeSliderWidget")

BadgeSliderManager *MapBadgeSliderWidget::SliderManager() {
    // Goes from the screens to the map's home page and its BadgeManager. A missing link at any
    // step gives null, so callers have to check.
    auto *const screens = FindFeature<Norvex::IUserInterfaceService>();
    const Component *const home =
        screens ? screens->ComponentRegistry().Get(UIComponentRegistryKey::MapHudNavPageHome) : nullptr;
    const auto *const badges = home ? home->GetComponent<BadgeManager>() : nullptr;
    return badges ? &badges->SliderManager() : nullptr;
}

bool MapBadgeSliderWidget::IsAvailable(std::string_view sliderId) {
    BadgeSliderManager *const manager = SliderManager();
    return manager && manager->IsSliderAvailable(sliderId);
}

void MapBadgeSliderWidget::BindOrGenerateUI(DebugForm &page) {
    availableOnly = true;
    forceWithLimit = false;
    DeselectAllSliders();
    const auto *const config = FindConfig<BadgeSliderConfig>();
    if (!SliderManager() || !config) {
        page.Text("Error: Cannot connect to BadgeSliderManager.");
        return;
    }
    page.Text(Format("Limit per execution: {0}      Stagger delay: {1} seconds", config->LimitPerExecution,
                     config->StaggerDelay));
    page.Button("Reset cooldowns and limits",
                [] {
                    if (BadgeSliderManager *const manager = SliderManager())
                        manager->DebugResetCooldownsAndLimits();
                },
                {.refreshes = {"sliderItemsRoot"}});
    page.Text("Select sliders below to force on menu close");
    const DebugForm switches = page.Row();
    switches.Switch(
        "Show only available sliders", [this] { return availableOnly; }, [this](bool is) { availableOnly = is; },
        {.refreshes = {"sliderItemsRoot"}});
    switches.Switch(
        "Force with execution limit", [this] { return forceWithLimit; }, [this](bool is) { forceWithLimit = is; });
    const DebugForm buttons = page.Row();
    buttons.Button("Select All", [this] { SelectAllSliders(); }, {.then = AfterEdit::Refresh});
    buttons.Button("Deselect All", [this] { DeselectAllSliders(); }, {.then = AfterEdit::Refresh});
    page.Part([this](const DebugForm &list) { AddSliderItems(list); }, "sliderItemsRoot");
}

static void SetWidth(const DebugRow &row, float width) {
    if (row)
        row.Object()->GetComponent<LayoutElement>()->SetLength(RectTransform::Axis::Horizontal, {width, width, 0});
}

void MapBadgeSliderWidget::AddSliderItems(const DebugForm &list) {
    // Ticks are dropped with the old rows, so an id that the new list leaves out can't stay ticked
    // unseen.
    DeselectAllSliders();
    sliderIds.clear();
    list.Text("SliderName     PauseSeconds     CooldownLeft     Displays     IgnoreExecLimit");
    BadgeSliderManager *const manager = SliderManager();
    const auto *const config = FindConfig<BadgeSliderConfig>();
    // sliderIds is empty by now, so after this return Select All and the closing of the menu find
    // nothing to play.
    if (!manager || !config)
        return;
    sliderIds = availableOnly ? manager->GetSortedAvailableSliderIds() : config->GetSortedSliderIdList();
    std::erase(sliderIds, "");
    for (const std::string &id : sliderIds) {
        const auto entry = config->GetSliderConfigEntry(id);
        const DebugForm row = list.Row();
        // Captures a copy of the id, since the next build of the list clears the strings in
        // sliderIds.
        const auto select = [this, id](bool is) {
            if (is)
                selected.insert(id);
            else
                selected.erase(id);
        };
        const DebugRow isSelected = row.Switch(id, [this, id] { return selected.contains(id); }, select,
                                               {.name = id, .usable = [id] { return IsAvailable(id); }});
        // Reads as pause, cooldown left of the configured one, displays so far of the session's
        // limit, and the exemption. With a pause of 2, a cooldown of 1 out of 3 and 0 out of 5
        // displays, the row shows 2, 1/3, 0/5 and no.
        const DebugRow counts =
            row.Text(Format("    {0}    {1}/{2}    {3}/{4}{5}", entry.PauseSeconds, manager->GetSliderCooldownLeft(id),
                            entry.MapRefreshCooldown, manager->GetSliderDisplayCount(id), entry.LimitPerSession,
                            entry.IgnoresExecutionLimit ? "    yes" : "     no"));
        SetWidth(isSelected, 264);
        SetWidth(counts, 150);
    }
}

void MapBadgeSliderWidget::SelectAllSliders() {
    // Takes available ids only, even when the list shows all: of five listed ids with two
    // available, two get ticked.
    std::ranges::copy_if(sliderIds, std::inserter(selected, selected.end()), &IsAvailable);
}

void MapBadgeSliderWidget::TriggerSelectedSliders() {
    std::vector<std::string> forced;
    // Filters sliderIds instead of copying the set, which keeps the priority order: with sliderIds
    // c, a, b and the ticks on a and c, forced becomes c, a.
    std::ranges::copy_if(sliderIds, std::back_inserter(forced),
                         [this](const std::string &id) { return selected.contains(id); });
    // Has to come after the copy above. The ticks go even if the map's screen is gone, so closing
    // the menu again doesn't replay them.
    DeselectAllSliders();
    if (BadgeSliderManager *const manager = SliderManager(); manager && !forced.empty())
        manager->DebugForceSliders({}, forced, forceWithLimit);
}

}
