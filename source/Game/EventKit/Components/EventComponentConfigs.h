#pragma once

#include "Game/EventKit/Badges/IEventBadgeConfig.h"
#include "Game/EventKit/EventValidators.h"
#include "Game/EventKit/Level/IEventBannerComponentsConfig.h"
#include "Game/EventKit/Level/IEventLevelCanvasBgUiSkinComponent.h"

// Components that designers add to an event's model, so that the map and the screens around it show the event.
namespace Tarrowby {

// The event's badge on the map. It may show while all of its validators accept the event.
class EventBadgeConfig : public AbstractEventModelValidator, public IEventBadgeConfig {
public:
    const WeakReference &BadgeTemplate() const override { return badgeTemplate; }
    const std::string &BadgeCategory() const override { return badgeModel; }
    const std::vector<Ref<AbstractEventModelValidator>> &DataValidators() const { return dataValidators; }
    bool IsDataValid(Norvex::IEventModel *const &model) override;

    static void Describe(TypeDescription<EventBadgeConfig> type);

private:
    WeakReference badgeTemplate;
    std::vector<Ref<AbstractEventModelValidator>> dataValidators;
    std::string badgeModel;
};
class GemBadgeConfig final : public EventBadgeConfig {
public:
    static void Describe(TypeDescription<GemBadgeConfig> type) { type.Base<EventBadgeConfig>(); }
};
class StandardizedEventBadgeConfig final : public EventBadgeConfig {
public:
    static void Describe(TypeDescription<StandardizedEventBadgeConfig> type) { type.Base<EventBadgeConfig>(); }
};

// The event's banners on the popups before and after a level, and on the offer of more moves.
class EventBannerComponentsConfig final : public DataAsset,
                                          public Norvex::IEventModelHolder,
                                          public IEventBannerComponentsConfig {
public:
    struct EventBannerConfig {
        ParentPopupContext context = ParentPopupContext::PrePostLevelPopups;
        // If null, the banner always shows.
        Ref<AbstractEventModelValidator> validator;
        WeakReference bannerObject;
        static void Describe(TypeDescription<EventBannerConfig> type);
    };

    Norvex::IEventModel *EventModel() const override { return eventModel; }
    void SetEventModel(Norvex::IEventModel *model) override { eventModel = model; }
    // The first banner for this context whose validator accepts the event.
    WeakReference GetBannerWeakRefForContext(ParentPopupContext context) const override;

    static void Describe(TypeDescription<EventBannerComponentsConfig> type);

private:
    std::vector<EventBannerConfig> bannerConfigs;
    Norvex::IEventModel *eventModel = nullptr;
};

// The event's background behind the board.
class EventLevelCanvasBgUiSkinComponent final : public DataAsset,
                                                public Norvex::IEventModelHolder,
                                                public IEventLevelCanvasBgUiSkinComponent {
public:
    struct EventLevelCanvasBgData {
        // If null, the background always shows.
        Ref<AbstractEventModelValidator> EventModelValidator;
        WeakReference EventLevelCanvasBgGOWeakRef;
        static void Describe(TypeDescription<EventLevelCanvasBgData> type);
    };

    Norvex::IEventModel *EventModel() const override { return eventModel; }
    void SetEventModel(Norvex::IEventModel *model) override { eventModel = model; }
    std::optional<WeakReference> TryGetLevelCanvasBgSceneObjectWeakRef() const override;

    static void Describe(TypeDescription<EventLevelCanvasBgUiSkinComponent> type);

private:
    EventLevelCanvasBgData eventLevelCanvasBgData;
    Norvex::IEventModel *eventModel = nullptr;
};

}
