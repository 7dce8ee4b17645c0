/*
 * Matches live events and achievements with badge templates, asks each template whether it can
 * show the model, and makes copies for those that pass. HasBadgesToShow stores its finds in
 * contextEvents by screen, GetBadgesToShow reads them or searches without storing, and the first
 * GenerateBadges empties them once the badges are made. The GenerateBadges that is given models
 * doesn't touch contextEvents.
 */
#include "Game/Achievements/IAchievementModel.h"
#include "Game/Levels/Badges/ProgressBadges.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;

// The first matching template wins, and empty entries in the list are skipped. The result serves
// both to find the template and as the sort key.
size_t EventProgressBadgeManager::PlaceFor(const IComponentHolder &model) const {
    const auto isFor = [&](const Ref<AbstractProgressBadge> &badge) { return badge && badge->ModelType().Has(model); };
    return size_t(std::ranges::find_if(ProgressBadges, isFor) - ProgressBadges.begin());
}

AbstractProgressBadge *EventProgressBadgeManager::TemplateFor(const IComponentHolder &model) const {
    const size_t place = PlaceFor(model);
    return place < ProgressBadges.size() ? ProgressBadges[place].Get() : nullptr;
}

// --- The models ---

EventProgressBadgeManager::Models EventProgressBadgeManager::FindModels(int32_t context) {
    Models found;
    const auto addIfShown = [&](IComponentHolder *model) {
        AbstractProgressBadge *badge = TemplateFor(*model);
        if (badge && badge->CanShow(*model, context))
            found.push_back(model);
    };
    if (const ServiceRef<IEventModelManager> events; events)
        std::ranges::for_each(events->AllEvents(), addIfShown);
    if (const ServiceRef<IAchievementModelManager> achievements; achievements)
        std::ranges::for_each(achievements->GetByType<IAchievementModel>(), addIfShown);
    return found;
}

bool EventProgressBadgeManager::HasBadgesToShow(int32_t context) {
    const Models found = FindModels(context);
    // Replaces what was found earlier for this screen. An entry is made even if nothing was found,
    // which tells GetBadgesToShow that the search has been done.
    contextEvents[context].assign(found.begin(), found.end());
    return !found.empty();
}

EventProgressBadgeManager::Models EventProgressBadgeManager::GetBadgesToShow(int32_t context) {
    Models models;
    if (const auto known = contextEvents.find(context); known == contextEvents.end())
        models = FindModels(context);
    else
        // Some models may have ended since they were found.
        for (const Ref<IComponentHolder> &model : known->second)
            if (model)
                models.push_back(model.Get());
    Sort(models);
    return models;
}

void EventProgressBadgeManager::Sort(Models &models) const {
    // Models are ordered by their template's index, so places 2, 0, 2 become 0, 2, 2. The sort is
    // stable: models that share a template keep the order in which they came, which after
    // FindModels means events before achievements.
    std::ranges::stable_sort(models, {}, [this](const IComponentHolder *model) { return PlaceFor(*model); });
}

// --- The badges ---

Ref<AbstractProgressBadge> EventProgressBadgeManager::MakeBadge(Transform &container, IComponentHolder &model,
                                                                int32_t context) const {
    // The model must have a template, which both callers make sure of: one takes models that
    // passed FindModels, the other checks just before.
    AbstractProgressBadge *badge = Instantiate(TemplateFor(model), &container);
    badge->Initialize(model, context);
    return badge;
}

EventProgressBadgeManager::Badges EventProgressBadgeManager::GenerateBadges(Transform &badgeContainer,
                                                                            int32_t context) {
    Badges badges;
    for (IComponentHolder *model : GetBadgesToShow(context))
        badges.push_back(MakeBadge(badgeContainer, *model, context));
    // The list is emptied but its entry stays, so a second call for this screen makes no badges
    // until HasBadgesToShow has searched again.
    if (const auto known = contextEvents.find(context); known != contextEvents.end())
        known->second.clear();
    return badges;
}

EventProgressBadgeManager::Badges EventProgressBadgeManager::GenerateBadges(Transform &badgeContainer,
                                                                            Models &eventModels, int32_t context) {
    // This reorders the caller's own list. Models without a template go to its end, as their place
    // is the size of ProgressBadges.
    Sort(eventModels);
    Badges badges;
    for (IComponentHolder *model : eventModels) {
        AbstractProgressBadge *badge = TemplateFor(*model);
        // These models come from the caller and haven't passed FindModels, so both of its tests
        // are repeated here.
        if (badge && badge->CanShow(*model, context))
            badges.push_back(MakeBadge(badgeContainer, *model, context));
    }
    return badges;
}

void EventProgressBadgeManager::Describe(TypeDescription<EventProgressBadgeManager> type) {
    // Only the templates are listed; contextEvents is filled while the game runs.
    type.Base<DataAsset>().Fields<&EventProgressBadgeManager::ProgressBadges>();
}
DESCRIBED_TYPE(EventProgressBadgeManager, "Tarrowby.EventProgressBadgeManager")

}
