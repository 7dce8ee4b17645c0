/*
 * Builds a debug page that lists the map's badge sliders with their cooldowns and display counts,
 * and forces the ticked ones when the menu closes. The ticks live in selected: the switches and
 * the two buttons change it, a rebuild of the list empties it, and closing the menu takes its
 * content and hands it to the manager. The manager is found anew for each action, because it
 * belongs to a screen that may be gone by then.
 */
#include "Game/Map/BadgeConfigs.h"
#include "Game/Map/Badges/BadgeManager.h"
#include "Game/Map/Badges/BadgeSliderManager.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"
#include "Game/UI/RegisteredUIComponent.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/UI/Screens/IUserInterfaceService.h"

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
    // Only the map's screen has one.
    static BadgeSliderManager *SliderManager();
    void AddSliderItems(const DebugForm &list);
    void TriggerSelectedSliders();

    bool availableOnly = true;
    bool forceWithLimit = false;
    std::vector<std::string> selected;
};
DESCRIBED_TYPE(MapBadgeSliderWidget, "Tarrowby.MapBadgeSliderWidget")

BadgeSliderManager *MapBadgeSliderWidget::SliderManager() {
    // Goes from the screens to the registered home page and on to its badges; a gap at any step
    // gives null, which callers have to test.
    auto *const screens = FindFeature<Norvex::IUserInterfaceService>();
    const Component *const home =
        screens ? screens->ComponentRegistry().Get(UIComponentRegistryKey::MapHudNavPageHome) : nullptr;
    const auto *const badges = home ? home->GetComponent<BadgeManager>() : nullptr;
    return badges ? &badges->SliderManager() : nullptr;
}

void MapBadgeSliderWidget::BindOrGenerateUI(DebugForm &page) {
    // Building the page again starts from the defaults of the fields, not from the last choice.
    availableOnly = true;
    forceWithLimit = false;
    selected.clear();
    const auto *const config = FindConfig<BadgeSliderConfig>();
    if (!SliderManager() || !config) {
        page.Text("Error: Cannot connect to BadgeSliderManager.");
        return;
    }
    page.Text(Format("Limit per execution: {0}      Stagger delay: {1} seconds", config->LimitPerExecution,
                     config->StaggerDelay));
    // The figures in the rows are formatted when the rows are made, so the list is named for a
    // refresh after the reset.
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
    // Takes just the available sliders, even while the list shows all of them.
    const auto selectAll = [this](bool is) {
        selected.clear();
        if (BadgeSliderManager *const manager = SliderManager(); manager && is)
            selected = manager->GetSortedAvailableSliderIds();
    };
    buttons.Button("Select All", [selectAll] { selectAll(true); }, {.then = AfterEdit::Refresh});
    buttons.Button("Deselect All", [selectAll] { selectAll(false); }, {.then = AfterEdit::Refresh});
    page.Part(
        [this](const DebugForm &list) {
            // Without this, a slider that the new filter hides could stay ticked and be forced
            // unseen.
            selected.clear();
            AddSliderItems(list);
        },
        "sliderItemsRoot");
}

void MapBadgeSliderWidget::AddSliderItems(const DebugForm &list) {
    list.Text("SliderName     PauseSeconds     CooldownLeft     Displays     IgnoreExecLimit");
    BadgeSliderManager *const manager = SliderManager();
    const auto *const config = FindConfig<BadgeSliderConfig>();
    if (!manager || !config)
        return;
    for (const std::string &id :
         availableOnly ? manager->GetSortedAvailableSliderIds() : config->GetSortedSliderIdList()) {
        if (id.empty())
            continue;
        const auto entry = config->GetSliderConfigEntry(id);
        const DebugForm row = list.Row();
        row.Switch(
            id, [this, id] { return std::ranges::count(selected, id) > 0; },
            [this, id](bool is) {
                // Erased first, so an id can't be listed twice. A new tick goes to the end.
                std::erase(selected, id);
                if (is)
                    selected.push_back(id);
            },
            {.name = id, .usable = [id] {
                 // A slider that isn't available is still listed when the filter is off, but can't
                 // be ticked.
                 BadgeSliderManager *const now = SliderManager();
                 return now && now->IsSliderAvailable(id);
             }});
        // With a pause of 2, a cooldown of 1 out of 3 and no displays out of 5, the row reads 2,
        // 1/3, 0/5, no.
        row.Text(Format("    {0}    {1}/{2}    {3}/{4}{5}", entry.PauseSeconds, manager->GetSliderCooldownLeft(id),
                        entry.MapRefreshCooldown, manager->GetSliderDisplayCount(id), entry.LimitPerSession,
                        entry.IgnoresExecutionLimit ? "    yes" : "     no"));
    }
}

void MapBadgeSliderWidget::TriggerSelectedSliders() {
    // Emptied before the call, and even without a manager: closing the menu twice forces the
    // ticked sliders once at most.
    const std::vector<std::string> forced = std::exchange(selected, {});
    if (BadgeSliderManager *const manager = SliderManager(); manager && !forced.empty())
        manager->DebugForceSliders({}, forced, forceWithLimit);
}

}
