/*
 * Pairs analytics keys with functions that work out their values for frame rate, storage, popups,
 * map badges, tutorials and map visits. Each data source registers its pairs with Provide in its
 * constructor. The lambdas look up services and handlers when they run, so their values are those
 * of that moment. Where Provide names an event type, or its getter belongs to or takes one, the
 * value is tied to that kind of event. Several getters give null or a plain ID when their source
 * can't be found.
 */
#include "Game/Achievements/IFtueModPieceGameplayModel.h"
#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/Analytics/Sources/PerformanceStatsEventsHandler.h"
#include "Game/Events/ClickEvents.h"
#include "Game/Events/MeasurementEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/Events/TutorialEvents.h"
#include "Game/Map/Badges/BadgeManager.h"
#include "Game/Map/Badges/BadgeSliderManager.h"
#include "Game/Player/SessionDataStorage.h"
#include "Game/UI/RegisteredUIComponent.h"

#include "Engine/Analytics/AnalyticsDataSource.h"
#include "Engine/Analytics/TutorialAnalyticsEvents.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Engine/UI/Screens/Popup.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Device/SystemMemory.h"

// Data for analytics about popups, badges and tutorials, and about how well the device shows them.
namespace Tarrowby {

using namespace Norvex;

// Takes its frame, disk and battery figures from PerformanceStatsEventsHandler through Figures and
// keeps no copy of them. The memory size comes from SystemMemory instead.
class PerformanceDataSource final : public AnalyticsDataSource {
public:
    PerformanceDataSource() {
        Provide<GameStatsEvent>({"position"}, &GameStatsEvent::Position);
        Provide<GameStatsEvent>({"game_state"}, &GameStatsEvent::GameState);
        Provide({"fps_spikes"}, [] { return Figures().Spikes; });
        Provide({"min_fps"}, [] { return Figures().MinFPS; });
        Provide({"avg_fps"}, [] { return Figures().AverageFPS; });
        Provide({"total_memory"}, [] { return SystemMemory::SizeInMegabytes(); });
        Provide({"available_disk"}, [] { return Figures().AvailableSpace(); });
        Provide({"total_disk"}, [] { return Figures().TotalSpace(); });
        // Null, 0 and negative rates all become null: 0 is what ClearStats leaves, and a negative
        // one means that the battery was fuller at the later mark. A rate of 0.2 passes unchanged.
        Provide({"battery_drain_rate"}, [] {
            const std::optional<float> rate = Figures().BatteryDrainRate;
            return rate.value_or(0) > 0 ? rate : std::nullopt;
        });
        Provide({"texture_memory"}, [] { return 0; });
    }
    static void Describe(TypeDescription<PerformanceDataSource> type) { type.Base<AnalyticsDataSource>(); }

private:
    // The handler has to be registered as an adapter before one of these figures is asked for,
    // since Require is given a null pointer otherwise.
    static const PerformanceStatsEventsHandler &Figures() {
        return Require(ServiceRef<IAnalyticsEventHandler>()->GetAdapter<PerformanceStatsEventsHandler>(),
                       "performance handler");
    }
};
DESCRIBED_TYPE(PerformanceDataSource, "Tarrowby.PerformanceDataSource")

class PopupDataSource final : public AnalyticsDataSource {
public:
    PopupDataSource() {
        // Takes events with an item ID, which need not come from a popup. For those that don't,
        // the cast gives null, PopupOf passes it on, and the ID itself is the value: "Shop(Clone)"
        // becomes "Shop".
        Provide({"popup_cd"}, [](const IItemIDEvent &event) {
            const IPopUpDataSource *const popup = PopupOf(dynamic_cast<const BasePopupEvent *>(&event));
            const std::string id = WithoutClone(event.ItemID());
            return popup ? popup->GetPopupCd(id) : id;
        });
        // The key is the same, but here the popup is asked through GetPopupCdDisplayed, so it can
        // give another value for being displayed than for its other events.
        Provide<PopupDisplayedEvent>({"popup_cd"}, [](const PopupDisplayedEvent &event) {
            const IPopUpDataSource *const popup = PopupOf(&event);
            const std::string id = WithoutClone(event.ItemID());
            return popup ? popup->GetPopupCdDisplayed(id) : id;
        });
        Provide<PopupClickEvent>({"click_cd"}, &PopupClickEvent::Identifier);
        // An empty Value stands for a popup without store data of its own.
        Provide({"store_items"}, [](const BasePopupEvent &event) {
            const IPopUpDataSource *const popup = PopupOf(&event);
            return popup ? popup->GetStoreItems() : Value();
        });
        Provide({"not_enough_coins_purchase_targets"}, [](const BasePopupEvent &event) {
            const IPopUpDataSource *const popup = PopupOf(&event);
            return popup ? popup->GetNotEnoughCoinsPurchaseTargets() : Value();
        });
    }
    static void Describe(TypeDescription<PopupDataSource> type) { type.Base<AnalyticsDataSource>(); }

private:
    // Null if the popup has no data of its own.
    static const IPopUpDataSource *PopupOf(const BasePopupEvent *event) {
        // The result is null both for an event without a popup and for a popup that doesn't
        // implement IPopUpDataSource, so callers need only one check.
        return event ? dynamic_cast<const IPopUpDataSource *>(event->Popup) : nullptr;
    }
    static std::string WithoutClone(const std::string &id) { return Replace(id, "(Clone)", ""); }
};
DESCRIBED_TYPE(PopupDataSource, "Tarrowby.PopupDataSource")

// Tells analytics about the notices that slide out of the map's badges.
class MapBadgeDataSource final : public AnalyticsDataSource {
public:
    MapBadgeDataSource() {
        Provide<BadgeSliderDisplayedEvent>(
            {"slider_count"}, [](const BadgeSliderDisplayedEvent &event) { return DisplayCount(event.itemID); });
        // A click may come with no slider played before it. The empty ID then gives null rather
        // than a count for a slider without a name.
        Provide<MapBadgeClickedEvent>({"slider_count"}, [](const MapBadgeClickedEvent &event) {
            return event.RecentSliderIdPlayed.empty() ? std::nullopt : DisplayCount(event.RecentSliderIdPlayed);
        });
        Provide<MapBadgeClickedEvent>({"slider_id"}, &MapBadgeClickedEvent::RecentSliderIdPlayed);
    }
    static void Describe(TypeDescription<MapBadgeDataSource> type) { type.Base<AnalyticsDataSource>(); }

private:
    // How often this slider was shown; null without the map's home page.
    static std::optional<int32_t> DisplayCount(const std::string &slider) {
        // Each link may be missing: the screen service, the home page in its registry, and the
        // BadgeManager on that page. A gap gives null, which keeps an unknown count apart from a
        // real count of 0.
        const ServiceRef<IUserInterfaceService> screens;
        const Component *const home =
            screens ? screens->ComponentRegistry().Get(UIComponentRegistryKey::MapHudNavPageHome) : nullptr;
        const auto *const badges = home ? home->GetComponent<BadgeManager>() : nullptr;
        return badges ? std::optional(badges->SliderManager().GetSliderDisplayCount(slider)) : std::nullopt;
    }
};
DESCRIBED_TYPE(MapBadgeDataSource, "Tarrowby.MapBadgeDataSource")

class GameTutorialDataSource final : public AnalyticsDataSource {
public:
    GameTutorialDataSource() {
        // These two come from the base class of the event, so the event for a skipped tutorial has them, too.
        Provide({"step_num"}, &Norvex::Events::GameTutorialStepEvent::stepNumber);
        Provide({"step_label"}, &Norvex::Events::GameTutorialStepEvent::stepLabel);
        // This is the game's own event class, not the engine's class of the same name above, so
        // these three keys are limited to it.
        Provide<GameTutorialStepEvent>({"config_name"}, &GameTutorialStepEvent::ConfigName);
        Provide<GameTutorialStepEvent>({"tutorial_type"}, &GameTutorialStepEvent::TutorialType);
        Provide<GameTutorialStepEvent>({"tutorial_level"}, &GameTutorialStepEvent::TutorialLevel);
        // Null without an active guide, while an active one gives its count even if that is 0.
        Provide<RoundEndEvent>({"tutorial_new_gameplay"}, [](const RoundEndEvent &) {
            const auto *const guide = ServiceRef<IAchievementModelManager>()->GetFirst<IFtueModPieceGameplayModel>();
            return guide && guide->IsActive() ? std::optional(guide->TutorialsShown()) : std::nullopt;
        });
    }
    static void Describe(TypeDescription<GameTutorialDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(GameTutorialDataSource, "Tarrowby.GameTutorialDataSource")

class CategoryAndStateDataSource final : public AnalyticsDataSource {
public:
    // Both getters belong to an interface, so an event gets these keys by implementing
    // ICategoryAndStateProvider, with no change here.
    CategoryAndStateDataSource() {
        Provide({"category"}, &ICategoryAndStateProvider::Category);
        Provide({"state"}, &ICategoryAndStateProvider::State);
    }
    static void Describe(TypeDescription<CategoryAndStateDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(CategoryAndStateDataSource, "Tarrowby.CategoryAndStateDataSource")

// Adds to each TimeSpanEvent how often the player has come to the main map: 1 from the app's start on, and 1 more with
// each return.
class WendalTimeSpanDataSource final : public AnalyticsDataSource {
public:
    WendalTimeSpanDataSource() {
        // This source only reads the stored number. Without one, 0 + 1 gives 1; a stored 2 gives
        // 3.
        Provide({"mainline_map_ready_count"},
                [] { return ServiceRef<ISessionDataStorage>()->Get<int32_t>("mainline_map_ready_count", 0) + 1; });
    }
    static void Describe(TypeDescription<WendalTimeSpanDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(WendalTimeSpanDataSource, "Tarrowby.WendalTimeSpanDataSource")

}
