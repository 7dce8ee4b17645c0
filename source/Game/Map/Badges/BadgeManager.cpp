/*
 * Keeps the map's badges in step with running events, achievements, boosters and sales. Each pass
 * treats all known badge ids as expired, strikes out those still wanted and removes the rest. New
 * templates load asynchronously; once no load is open, a routine instantiates, activates and sorts
 * the badges. Bind runs the first pass, and until Unbind, bus events and a ticker that looks for
 * ended models start further ones. Two maps with the same keys hold the state, and an entry for
 * the configuration can exist before its badge does.
 */
#include "Game/Map/Badges/BadgeManager.h"

#include "Game/Achievements/IAchievementModel.h"
#include "Game/Campaigns/ICRMv3Manager.h"
#include "Game/Campaigns/IStorefrontCampaigns.h"
#include "Game/Configuration/Constants/BadgeModel.h"
#include "Game/EventKit/Badges/IEventBadgeConfig.h"
#include "Game/EventKit/IEventTraits.h"
#include "Game/EventKit/Pvp/IBasicPVPModel.h"
#include "Game/Events/CampaignEvents.h"
#include "Game/Events/LiveEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Map/Badges/BadgeSliderManager.h"
#include "Game/Map/Screen/IslandCanvasV2HomePage.h"
#include "Game/UI/RegisteredUIComponent.h"
#include "Game/UI/Validators/ValidatorBases.h"
#include "Game/UnlimitedBoosters/IUnlimitedBoostersBadge.h"
#include "Game/Welcome/IWelcomeScreenBadge.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/LiveEvents/GemEvents.h"
#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/LiveEvents/TimeboxModelManager.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Engine/Utilities/Priority.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

static BadgePlacementConfig &Placements() { return *Services::Config()->Get<BadgePlacementConfig>(); }

// --- Which models want a badge ---

static const IEventBadgeConfig *BadgeConfigOf(const IComponentHolder &model) {
    // A configuration without a template counts as none, so EndedBadges can tell model badges from
    // pre-placed ones by their template.
    const auto *config = model.GetComponent<IEventBadgeConfig>();
    return config && !config->BadgeTemplate().IsEmpty() ? config : nullptr;
}

template <typename Model>
static bool HasPriority(const Model &model) {
    if (dynamic_cast<const IPriority *>(&model))
        return true;
    Services::GetLogger<BadgeManager>().Error("{0} is not IPriority and can't be used with badge manager", model.Id());
    return false;
}

// An event that is no longer active still passes while its PVP result is awaited, so its badge
// doesn't count as ended until then. The priority is checked only if the configuration is a
// validator as well; without one, the event is accepted as it is.
bool BaseBadgeManager::IsEventModelShowable(IEventModel &model) {
    const auto *featured = dynamic_cast<const IFeaturedEvent *>(&model);
    if (!model.IsActive() && !IBasicPVPModel::AwaitsResult(model))
        return false;
    if (!featured || !featured->IsFeaturedIn(FeaturedEventType::Badge))
        return false;
    const IEventBadgeConfig *config = BadgeConfigOf(model);
    if (!config)
        return false;
    // The const_cast is safe, as the configuration belongs to the model, which is not const.
    const auto validator = dynamic_cast<IDataValidator<IEventModel *> *>(const_cast<IEventBadgeConfig *>(config));
    return !validator || (validator->IsDataValid(&model) && HasPriority(model));
}

bool BaseBadgeManager::IsAchievementModelShowable(const IAchievementModel &model) {
    return model.CanShowComponents() && BadgeConfigOf(model) && HasPriority(model);
}

// Builds the list anew on each call. If a service is absent, its models are left out, and their
// badges then look ended. The pointers lead into the models, so callers use the list at once and
// don't store it.
std::vector<BaseBadgeManager::ShowableModel> BaseBadgeManager::GetShowableModels() {
    std::vector<ShowableModel> models;
    const auto add = [&models](const auto &model) {
        if (std::string id = model.Id(); !id.empty())
            models.push_back({std::move(id), BadgeConfigOf(model)});
    };
    if (const ServiceRef<IEventModelManager> events; events)
        for (IEventModel *model : events->AllEvents())
            if (IsEventModelShowable(*model))
                add(*model);
    if (const ServiceRef<IAchievementModelManager> achievements; achievements)
        for (const IAchievementModel *model : achievements->GetByType<IAchievementModel>())
            if (IsAchievementModelShowable(*model))
                add(*model);
    return models;
}

// --- Start and end ---

BadgeManager::BadgeManager() : sliderManager(std::make_unique<BadgeSliderManager>(*this)) {}
BadgeManager::~BadgeManager() = default;

// BindComponents runs once per Bind: after the layout if the first pass has something to place,
// otherwise at once.
void BadgeManager::Bind() {
    const Action bindBadges(this, &BadgeManager::BindComponents);
    if (!TryUpdateBadgeLayout(bindBadges))
        bindBadges();

    handlers.Add<UpdateBadgeManagerEvent>(this, &BadgeManager::CheckBadgeLayout);
    handlers.Add<GemModelsUpdatedEvent>(this, &BadgeManager::CheckBadgeLayout);
    handlers.Add<StandardizedBadgeSelfDeactivated>(this, &BadgeManager::CheckBadgeLayout);
    handlers.Add<TimeboxModelCreated>(this, &BadgeManager::CheckBadgeLayout);
    handlers.Add<TimeboxModelRemoved>(this, &BadgeManager::CheckBadgeLayout);
    handlers.Add<PreWarmingFinishedEvent>(this, &BadgeManager::CheckBadgeLayout);
    handlers.Add<CheckMapBadges>(this, &BadgeManager::CheckBadgeLayout);
    handlers.Add<FinishUserStateChangeEvent>(this, &BadgeManager::CheckBadgeLayout);
    handlers.Add<TemplateSaleActionRefreshedEvent>(this, &BadgeManager::CheckBadgeLayout);
    if (timedEventsBadge) {
        AddOnce(timedEventsBadge->OnHasActiveBoostersChanged,
                {this, &BadgeManager::TimedEventsBadgeActiveStateHandler});
    }
    SecondTicker::Follow({this, &BadgeManager::LookForEnds});
}

// Cuts off the sources of new passes first, then stops the layout routine and drops its callbacks,
// so that none of them runs after a later Bind. The badge maps are kept.
void BadgeManager::Unbind() {
    handlers.Remove();
    SecondTicker::Leave({this, &BadgeManager::LookForEnds});
    farewell.Stop();
    if (timedEventsBadge)
        timedEventsBadge->OnHasActiveBoostersChanged.Remove(
            Delegate(this, &BadgeManager::TimedEventsBadgeActiveStateHandler));

    badgeInitEnumerator.Stop();
    afterLayout.clear();
    sliderManager->StopSliders();
    UnbindComponents();
}

void BadgeManager::TimedEventsBadgeActiveStateHandler(bool hasActiveBoosters) {
    const auto &badge = dynamic_cast<const IMapBadge &>(*timedEventsBadge);
    if (badge.Transform()->Host()->IsActiveSelf() != hasActiveBoosters)
        TryUpdateBadgeLayout();
}

// Removes the badges of ended events after a moment, in which they say that the event is over.
void BadgeManager::LookForEnds() {
    // Only one farewell runs at a time. If one badge ends at second 10 and another at second 11,
    // the delay started at 10 runs out at 11.5, and the pass then removes both, as it looks at all
    // models again.
    if (farewell.IsOver() && !EndedBadges().empty())
        farewell = Services::Async()->AfterDelay(1.5f, Delegate(this, &BadgeManager::CheckBadgeLayout));
}

// Pre-placed badges have no template and are skipped. The template sale has one, but no model in
// the list, so without the exception it would look ended at every tick.
BadgeManager::BadgeIds BadgeManager::EndedBadges() const {
    BadgeIds ended;
    for (const auto &[id, config] : activeBadgeConfigs)
        if (!config.BadgeTemplate.IsEmpty() && id != BadgeModel::TEMPLATE_SALE_ACTION)
            ended.insert(id);
    for (const ShowableModel &model : GetShowableModels())
        ended.erase(model.Id);
    return ended;
}

// --- Updating the badges ---

bool BadgeManager::TryUpdateBadgeLayout(const Action &afterLayoutUpdated) {
    // This pass may change what the running routine waits for. If badges still lack a place,
    // needsLayout has stayed true, and a new routine takes over below.
    badgeInitEnumerator.Stop();
    BadgeIds expired;
    for (const auto &[id, config] : activeBadgeConfigs)
        expired.insert(id);
    AddModelBadges(expired);
    CheckAndAddCustomBadges(expired);
    CheckAndAddTemplateSaleBadge(expired);
    DeactivateAndRemoveBadges(expired);
    if (!needsLayout)
        return false;
    // Callbacks pile up across passes: if a second pass replaces the routine before it has
    // finished, the callback of the first still runs after the new layout.
    if (afterLayoutUpdated)
        afterLayout.push_back(afterLayoutUpdated);
    badgeInitEnumerator = Services::Async()->StartRoutine(FinishLayout());
    return true;
}

void BadgeManager::AddModelBadges(BadgeIds &expired) {
    for (const auto &[id, badgeConfig] : GetShowableModels()) {
        expired.erase(id);
        const bool isActive = activeBadgeInstances.contains(id);
        // An existing entry is left alone, so a badge already shown isn't marked for activation
        // again. The entry must be there before LoadTemplate, which reads the template from it.
        activeBadgeConfigs.try_emplace(
            id, BadgeConfigInternal{badgeConfig->BadgeTemplate(), badgeConfig->BadgeCategory(), !isActive});
        if (!isActive)
            LoadTemplate(id);
    }
}

void BadgeManager::CheckAndAddCustomBadges(BadgeIds &expired) {
    if (timedEventsBadge && timedEventsBadge->HasActiveBoosters() && !timedEventsBadge->IsDisabled())
        AddPrePlacedBadge(BadgeModel::TIMED_EVENTS, dynamic_cast<IWendalMapBadge *>(timedEventsBadge.Get()), true,
                          expired);
    if (welcomeScreenBadge && welcomeScreenBadge->HasActiveEvents() && !welcomeScreenBadge->IsDisabled())
        AddPrePlacedBadge(BadgeModel::WELCOME, dynamic_cast<IWendalMapBadge *>(welcomeScreenBadge.Get()), true,
                          expired);
    // These two badges activate themselves, so the manager needn't.
    AddPrePlacedBadge(BadgeModel::CRM_SALE_ACTION, crmSaleBadge.Get(), false, expired);
    AddPrePlacedBadge(BadgeModel::CRM_MAP_READY_ACTION, crmMapReadyBadge.Get(), false, expired);
}

// The id also serves as the name for the placement. Only a badge that was absent before is
// registered and asks for a layout, to get its place in the order; later calls merely keep it from
// expiring.
void BadgeManager::AddPrePlacedBadge(std::string_view badgeId, IWendalMapBadge *badge, bool requiresActivation,
                                     BadgeIds &expired) {
    if (!badge)
        return;
    const std::string id(badgeId);
    expired.erase(id);
    activeBadgeConfigs.try_emplace(id, BadgeConfigInternal{{}, id, requiresActivation});
    if (!activeBadgeInstances.try_emplace(id, badge).second)
        return;
    RegisterUIComponent(*badge, true);
    needsLayout = true;
}

void BadgeManager::CheckAndAddTemplateSaleBadge(BadgeIds &expired) {
    const ServiceRef<ICRMv3Manager> campaigns;
    const auto sales = campaigns ? dynamic_cast<const IStorefrontCampaigns *>(&*campaigns) : nullptr;
    if (templateSaleBadgeWeakRef.IsEmpty() || !sales || !sales->CurrentTemplateSale())
        return;
    const std::string id(BadgeModel::TEMPLATE_SALE_ACTION);
    expired.erase(id);
    activeBadgeConfigs.try_emplace(id, BadgeConfigInternal{templateSaleBadgeWeakRef, id, true});
    // The badge may have to show another sale.
    if (const auto shown = activeBadgeInstances.find(id); shown != activeBadgeInstances.end() && shown->second)
        shown->second->Activate();
    else
        LoadTemplate(id);
}

// Does nothing while the template is loading or waits to be instantiated, so repeated passes don't
// load it twice. The id joins unloadedBadges before the load begins, so that OnTemplateLoaded
// finds it even if the asset is there at once.
void BadgeManager::LoadTemplate(const std::string &badgeId) {
    if (pendingBadgeInstances.contains(badgeId) || !unloadedBadges.insert(badgeId).second)
        return;
    needsLayout = true;
    Services::Asset()
        ->Load<SceneObject>(activeBadgeConfigs.at(badgeId).BadgeTemplate)
        ->WithValue(
            {this, [this, badgeId](const Ref<SceneObject> &loaded) { OnTemplateLoaded(badgeId, loaded.Get()); }});
}

// A template that can't be loaded is asked for again in the next pass.
void BadgeManager::OnTemplateLoaded(const std::string &badgeId, SceneObject *badgeTemplate) {
    // Taken out even if there is no template, as FinishLayout waits for this set to become empty.
    unloadedBadges.erase(badgeId);
    if (badgeTemplate)
        pendingBadgeInstances[badgeId] = badgeTemplate;
}

// An id may have a configuration but no instance yet. Dropping the configuration is enough then,
// as InstantiateBadgeTemplates ignores a template without one. An instance leaves the map before
// Deactivate, so code called from there no longer finds it.
void BadgeManager::DeactivateAndRemoveBadges(const BadgeIds &expired) {
    for (const std::string &id : expired) {
        activeBadgeConfigs.erase(id);
        const auto node = activeBadgeInstances.extract(id);
        if (!node || !node.mapped())
            continue;
        node.mapped()->Deactivate();
        RegisterUIComponent(*node.mapped(), false);
    }
}

// Waits until all templates are loaded, then gives the new badges their places.

Routine BadgeManager::FinishLayout() {
    co_await WaitUntil([this] { return unloadedBadges.empty(); });
    // Cleared before the steps below rather than after them, so that a badge requested while they
    // run sets it again and isn't forgotten.
    needsLayout = false;
    // Events may have ended while the templates were loading: at a slow start, the servers' time may arrive only then
    // and correct the clock.
    DeactivateAndRemoveBadges(EndedBadges());
    InstantiateBadgeTemplates();
    SortAndActivateBadges();
    if (badgeCanvas)
        badgeCanvas->PrepareAnalyticsTracking();
    for (const Action &action : std::exchange(afterLayout, {}))
        action();
}

void BadgeManager::InstantiateBadgeTemplates() {
    for (const auto &[id, badgeTemplate] : std::exchange(pendingBadgeInstances, {})) {
        const auto config = activeBadgeConfigs.find(id);
        // Since the load began, the template may have gone, the model may have ended, or the badge
        // may have got an instance already.
        if (badgeTemplate && config != activeBadgeConfigs.end() && !activeBadgeInstances.contains(id))
            InstantiateBadge(id, config->second, *badgeTemplate);
    }
}

// The id is set before Bind, so that Bind can already use it. An object without IWendalMapBadge is
// destroyed and doesn't enter the map.
void BadgeManager::InstantiateBadge(const std::string &badgeId, const BadgeConfigInternal &config,
                                    SceneObject &badgeTemplate) {
    const BadgePlacement placement = Placements().GetBadgePlacement(config.BadgeModel);
    const Ref<RectTransform> &column = placement.HudLocation == HudArea::LEFT ? eventsRoot : salesRoot;
    SceneObject *const object = Instantiate(&badgeTemplate, column.Get());
    const auto badge = object->GetComponent<IWendalMapBadge>();
    if (!badge) {
        Services::GetLogger<BadgeManager>().Error("{0} is no badge", badgeTemplate.Name());
        return Destroy(object);
    }
    if (const auto badgeWithId = object->GetComponent<IBadgeWithId>())
        badgeWithId->SetId(badgeId);
    if (const auto component = object->GetComponent<IBindableComponent>()) {
        RegisterComponentToBind(*component);
        component->Bind();
    }
    activeBadgeInstances[badgeId] = badge;
    badge->BindPlacement(placement);
}

void BadgeManager::SortAndActivateBadges() {
    // Copied, as Activate may call this manager again, which changes the maps.
    std::vector<std::string> ids;
    for (const auto &[id, badge] : activeBadgeInstances)
        if (badge)
            ids.push_back(id);
    for (const std::string &id : ids) {
        // Looked up again for each id, because an earlier Activate may have removed it. The flag
        // is cleared before Activate is called, so a nested call doesn't activate the badge a
        // second time.
        const auto config = activeBadgeConfigs.find(id);
        const auto badge = activeBadgeInstances.find(id);
        if (config == activeBadgeConfigs.end() || badge == activeBadgeInstances.end() ||
            !std::exchange(config->second.RequiresActivation, false))
            continue;
        const Ref<IWendalMapBadge> shown = badge->second;
        shown->Activate();
        RegisterUIComponent(*shown, true);
    }

    std::ranges::stable_sort(
        ids, [this](const std::string &one, const std::string &other) { return BadgePriorityComparer(one, other); });
    // Moving each badge to the end in sorted order leaves them in that order: with A, B and C,
    // first A goes last, then B behind it, then C. A move affects only siblings, so one sorted
    // list serves both columns.
    for (const std::string &id : ids)
        if (const auto badge = activeBadgeInstances.find(id); badge != activeBadgeInstances.end())
            badge->second->Transform()->SetAsLastSibling();
}

void BadgeManager::RegisterUIComponent(const IWendalMapBadge &badge, bool isShown) const {
    const Hostside::Transform *place = badge.Transform();
    const auto component = place ? place->GetComponent<RegisteredUIComponent>() : nullptr;
    if (component && isShown)
        component->Register(orientation);
    else if (component)
        component->UnRegister(orientation);
}

// --- Animations and priority ---

float BadgeManager::PlayMapAnimations() {
    float longest = 0;
    for (const auto &[id, badge] : BadgeInstances(activeBadgeInstances)) {
        const auto animated = dynamic_cast<IBadgeAnimation *>(badge.Get());
        if (!animated || !animated->ValidateCanAnimate())
            continue;
        longest = std::max(longest, animated->GetAnimationTime());
        animated->PlayMapAnimations();
    }
    return longest;
}

std::optional<std::string> BadgeManager::TryGetBadgeModelForBadge(std::string_view badgeId) const {
    const auto config = activeBadgeConfigs.find(badgeId);
    return config == activeBadgeConfigs.end() ? std::nullopt : std::optional(config->second.BadgeModel);
}

// Only a negative result means that the first badge comes before the other, so equal badges yield
// false both ways, as std::stable_sort demands.
bool BadgeManager::BadgePriorityComparer(std::string_view badgeId, std::string_view otherBadgeId) const {
    return Placements().BadgePriorityComparer(TryGetBadgeModelForBadge(badgeId).value_or(""),
                                              TryGetBadgeModelForBadge(otherBadgeId).value_or("")) < 0;
}

void BaseBadgeManager::Describe(TypeDescription<BaseBadgeManager> type) {
    type.Base<BindableComponentContainer>()
        .Abstract()
        .Fields<&BaseBadgeManager::eventsRoot, &BaseBadgeManager::salesRoot>();
}
void BadgeManager::Describe(TypeDescription<BadgeManager> type) {
    type.Base<BaseBadgeManager>()
        .Fields<&BadgeManager::welcomeScreenBadge, &BadgeManager::timedEventsBadge, &BadgeManager::crmSaleBadge,
                &BadgeManager::crmMapReadyBadge, &BadgeManager::templateSaleBadgeWeakRef, &BadgeManager::badgeCanvas,
                &BadgeManager::orientation>();
}
DESCRIBED_TYPE(BadgeManager, "Tarrowby.BadgeManager")

}
