#pragma once

#include "Engine/LiveEvents/ModelKind.h"
#include "Engine/UI/Binding/ComponentBinder.h"

#include <map>

namespace Hostside {
class Animator;
class Image;
}

// The badges with which live events show, in the popups around a level, how far the player has come in them.
namespace Tarrowby {

// The screen that asks for badges.
struct ProgressBadgeContext {
    enum : int32_t { ACHIEVEMENTS, DESPERATE_BUY, QUIT_LEVEL, COLLECTION_SHELF, PREGAME_SLIDER };
};

// A badge for one event or achievement. CanShow is called on its template, before a copy is made for the model.
//
// An animator on the badge needs the triggers "Hide" and "Scale", and must end in the state "Wait", for which
// AchievementsSliderPopup waits.
class AbstractProgressBadge : public Norvex::AbstractComponentBinder {
public:
    virtual const Norvex::ModelKind &ModelType() const = 0;
    // Both throw a CastError if the model isn't of the class that the badge is for. context is a ProgressBadgeContext.
    virtual void Initialize(Norvex::IComponentHolder &model, int32_t context) = 0;
    virtual bool CanShow(Norvex::IComponentHolder &model, int32_t context) = 0;
    virtual void Refresh() {}

    static void Describe(TypeDescription<AbstractProgressBadge> type);

protected:
    // Plays the animation as soon as there is an animator that runs.
    virtual Routine TriggerAnimation();
    // Loads a picture by its key. An unknown key leaves the old picture.
    virtual void LoadSprite(const std::string &textureName, Image &target);
    // Shows the badge. Called as soon as it knows what to show.
    void Appear(int32_t newContext);
    int32_t Context() const { return context; }

    // May be null.
    Ref<Hostside::Animator> animator;

private:
    int32_t context = ProgressBadgeContext::ACHIEVEMENTS;
};

// A badge for models of one class.
template <typename T>
class AbstractModelProgressBadge : public AbstractProgressBadge {
public:
    // Null once the model is gone.
    virtual T *Model() const { return model.Get(); }

    void Initialize(Norvex::IComponentHolder &holder, int32_t context) final { Initialize(Cast(holder), context); }
    virtual void Initialize(T &newModel, int32_t context) {
        model = &newModel;
        Appear(context);
    }
    bool CanShow(Norvex::IComponentHolder &holder, int32_t context) final { return CanShow(Cast(holder), context); }
    virtual bool CanShow(T &candidate, int32_t context) {
        switch (context) {
        case ProgressBadgeContext::ACHIEVEMENTS:
            return CanShowContextAchievements(candidate);
        case ProgressBadgeContext::DESPERATE_BUY:
            return CanShowContextDesperateBuy(candidate);
        case ProgressBadgeContext::QUIT_LEVEL:
            return CanShowContextQuitLevel(candidate);
        case ProgressBadgeContext::COLLECTION_SHELF:
            return CanShowContextCollectionShelf(candidate);
        case ProgressBadgeContext::PREGAME_SLIDER:
            return CanShowContextPreGameSlider(candidate);
        default:
            return false;
        }
    }

    static void Describe(TypeDescription<AbstractModelProgressBadge> type) {
        type.template Base<AbstractProgressBadge>().Abstract();
    }

protected:
    virtual bool CanShowContextAchievements(T &) { return false; }
    virtual bool CanShowContextDesperateBuy(T &candidate) { return CanShowLoseProgress(candidate); }
    virtual bool CanShowContextQuitLevel(T &candidate) { return CanShowLoseProgress(candidate); }
    virtual bool CanShowContextCollectionShelf(T &) { return false; }
    virtual bool CanShowContextPreGameSlider(T &) { return false; }

    // Whether to show what a won level would bring, and what a lost one would cost.
    virtual bool CanShowWinProgress(T &candidate) = 0;
    virtual bool CanShowLoseProgress(T &candidate) = 0;

private:
    static T &Cast(Norvex::IComponentHolder &holder) {
        if (T *typed = dynamic_cast<T *>(&holder))
            return *typed;
        throw CastError(Type::OfObject(holder).FullName() + " is not a " + Type::Of<T>().FullName());
    }

    Ref<T> model;
};

class IPrizeShopProgressBadge {
public:
    virtual ~IPrizeShopProgressBadge() = default;
    virtual int32_t GetTicketCount() const = 0;
};

// The badge that shows what the player got for the advert after a level.
class IPostLevelVideoAdRewardBadge {
public:
    virtual ~IPostLevelVideoAdRewardBadge() = default;
    virtual std::string RewardKey() const = 0;
    virtual int32_t GetQuantityIncrease() const = 0;
    virtual void SetQuantityIncreaseText(const std::string &text) = 0;
    virtual bool HasFinishedAnimating() const = 0;
};

// Chooses and makes the badges for a screen, in the order of their templates in ProgressBadges. A screen without an
// EventProgressBadgeManager has no badges.
class EventProgressBadgeManager : public DataAsset {
public:
    using Models = std::vector<Norvex::IComponentHolder *>;
    using Badges = std::vector<Ref<AbstractProgressBadge>>;

    // Looks for events and achievements with something to show on this screen, and remembers them until their badges
    // are made.
    virtual bool HasBadgesToShow(int32_t context);
    // The events and achievements that HasBadgesToShow has found. Searches for them if that wasn't called before.
    virtual Models GetBadgesToShow(int32_t context);
    // The caller has to destroy the badges.
    virtual Badges GenerateBadges(Transform &badgeContainer, int32_t context);
    // Makes badges for these models only, and sorts them.
    virtual Badges GenerateBadges(Transform &badgeContainer, Models &eventModels, int32_t context);

    static void Describe(TypeDescription<EventProgressBadgeManager> type);

private:
    Models FindModels(int32_t context);
    // The index of the model's template in the list; the list's size if there is none.
    size_t PlaceFor(const Norvex::IComponentHolder &model) const;
    AbstractProgressBadge *TemplateFor(const Norvex::IComponentHolder &model) const;
    void Sort(Models &models) const;
    Ref<AbstractProgressBadge> MakeBadge(Transform &container, Norvex::IComponentHolder &model, int32_t context) const;

    std::vector<Ref<AbstractProgressBadge>> ProgressBadges;

    std::map<int32_t, std::vector<Ref<Norvex::IComponentHolder>>> contextEvents;
};

}
