/*
 * Chooses what an event may show: its badge, its banner for a popup and its background behind the
 * board. Banners and background are tested against the event stored by SetEventModel, while the
 * badge tests the event passed to it. Every check goes through the same helper, in which a missing
 * validator counts as consent.
 */
#include "Game/EventKit/Components/EventComponentConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

static bool Accepts(const Ref<AbstractEventModelValidator> &validator, IEventModel *model) {
    return !validator || validator->IsDataValid(model);
}

// Stops at the first validator that refuses. An empty list accepts, as does a null entry in it.
bool EventBadgeConfig::IsDataValid(IEventModel *const &model) {
    return std::ranges::all_of(dataValidators, [model](const Ref<AbstractEventModelValidator> &validator) {
        return Accepts(validator, model);
    });
}

WeakReference EventBannerComponentsConfig::GetBannerWeakRefForContext(ParentPopupContext context) const {
    const auto fits = [this, context](const EventBannerConfig &banner) {
        return banner.context == context && Accepts(banner.validator, eventModel);
    };
    // Without an event no banner is found, and no validator is asked about a null model. Otherwise
    // list order is priority: if two banners fit the context and the first one's validator
    // refuses, the second is returned.
    const auto found = eventModel ? std::ranges::find_if(bannerConfigs, fits) : bannerConfigs.end();
    return found == bannerConfigs.end() ? WeakReference() : found->bannerObject;
}

std::optional<WeakReference> EventLevelCanvasBgUiSkinComponent::TryGetLevelCanvasBgSceneObjectWeakRef() const {
    // The test for an event comes first, so the validator never gets a null model here. An empty
    // reference also counts as no background, so a returned value always holds a non-empty one.
    if (!eventModel || !Accepts(eventLevelCanvasBgData.EventModelValidator, eventModel) ||
        eventLevelCanvasBgData.EventLevelCanvasBgGOWeakRef.IsEmpty())
        return std::nullopt;
    return eventLevelCanvasBgData.EventLevelCanvasBgGOWeakRef;
}

void EventBadgeConfig::Describe(TypeDescription<EventBadgeConfig> type) {
    type.Base<AbstractEventModelValidator>()
        .Fields<&EventBadgeConfig::badgeTemplate, &EventBadgeConfig::dataValidators, &EventBadgeConfig::badgeModel>();
}
void EventBannerComponentsConfig::EventBannerConfig::Describe(TypeDescription<EventBannerConfig> type) {
    type.Fields<&EventBannerConfig::context, &EventBannerConfig::validator, &EventBannerConfig::bannerObject>();
}
void EventBannerComponentsConfig::Describe(TypeDescription<EventBannerComponentsConfig> type) {
    // The event is left out of the described fields, as it is set at run time through
    // SetEventModel.
    type.Base<DataAsset>().Fields<&EventBannerComponentsConfig::bannerConfigs>();
}
void EventLevelCanvasBgUiSkinComponent::EventLevelCanvasBgData::Describe(TypeDescription<EventLevelCanvasBgData> type) {
    type.Fields<&EventLevelCanvasBgData::EventModelValidator, &EventLevelCanvasBgData::EventLevelCanvasBgGOWeakRef>();
}
void EventLevelCanvasBgUiSkinComponent::Describe(TypeDescription<EventLevelCanvasBgUiSkinComponent> type) {
    type.Base<DataAsset>().Fields<&EventLevelCanvasBgUiSkinComponent::eventLevelCanvasBgData>();
}
DESCRIBED_TYPE(EventBadgeConfig, "Tarrowby.EventBadgeConfig")
DESCRIBED_TYPE(GemBadgeConfig, "Tarrowby.GemBadgeConfig")
DESCRIBED_TYPE(StandardizedEventBadgeConfig, "Tarrowby.StandardizedEventBadgeConfig")
DESCRIBED_TYPE(EventBannerComponentsConfig, "Tarrowby.EventBannerComponentsConfig")
DESCRIBED_TYPE(EventLevelCanvasBgUiSkinComponent, "Tarrowby.EventLevelCanvasBgUiSkinComponent")
DESCRIBED_ENUM(ParentPopupContext, "Tarrowby.ParentPopupContext",
               {"PrePostLevelPopups", ParentPopupContext::PrePostLevelPopups},
               {"DesperateBuyPopups", ParentPopupContext::DesperateBuyPopups})

}
