#pragma once

#include "Game/EventKit/IEventTraits.h"

#include "Engine/LiveEvents/TimeboxModelManager.h"
#include "Engine/Utilities/Priority.h"

namespace Tarrowby {

// The base of all events that run as long as a timebox. The timebox's data tells where the event is featured, and its
// priority. An event without a priority comes last.
class BaseTimeboxModel : public Norvex::AbstractTimeboxModel,
                         public IFeaturedEvent,
                         public Norvex::IPriority,
                         public virtual Norvex::IHasConfigData {
public:
    ~BaseTimeboxModel() override;

    static constexpr std::string_view IS_FEATURED = "isFeatured";
    static constexpr std::string_view PRIORITY = "priority";
    static constexpr std::string_view WELCOME_SCREEN_PRIORITY = "welcomeScreenPriority";
    static constexpr std::string_view MAP_BADGE_PRIORITY = "mapBadgePriority";
    static constexpr std::string_view POPUP_PRIORITY = "popupPriority";

    void Initialize(const Timebox &timebox) override;

    Dictionary ConfigTree() const override { return State() ? State()->Data() : Dictionary(); }

    FeaturedEventType IsFeatured() const override { return FeaturedEventType(Number(IS_FEATURED, 0)); }
    // The other priorities equal this one unless the data says otherwise.
    int32_t Priority() const override { return Number(PRIORITY, INT32_MAX); }
    int32_t MapBadgePriority() const override { return Number(MAP_BADGE_PRIORITY, Priority()); }
    int32_t WelcomeScreenPriority() const override { return Number(WELCOME_SCREEN_PRIORITY, Priority()); }
    int32_t PopupPriority() const override { return Number(POPUP_PRIORITY, Priority()); }

    static void Describe(TypeDescription<BaseTimeboxModel> type);

protected:
    // Called within Initialize. Subclasses call their base class's, too.
    virtual void InitializeServices() {}
    virtual void AddEventListeners();
    virtual void OnTimeboxEventUpdated(Norvex::TimeboxEventUpdatedEvent &event);

    // Returns a number in the timebox's data, or defaultValue.
    int32_t Number(std::string_view key, int32_t defaultValue) const;
};

// Defines a class for the events of one timebox. Badges, popups and validators find the events by this class. For the
// .cpp file of a feature.
#define TIMEBOX_MODEL(Class, ...)                                                                                      \
    class Class final : public BaseTimeboxModel {                                                                      \
    public:                                                                                                            \
        static void Describe(TypeDescription<Class> type) { type.Base<BaseTimeboxModel>(); }                           \
        __VA_ARGS__                                                                                                    \
    };                                                                                                                 \
    DESCRIBED_TYPE(Class, "Tarrowby." #Class)

}
