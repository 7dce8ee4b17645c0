/*
 * Defines the event classes of single timeboxes with one macro. Most take their behaviour from
 * BaseTimeboxModel; three narrow when they are active, change the featured type that holds if the
 * data names none, or both. These overrides still go through the base class, so the timebox's own
 * state and data count.
 */
#include "Game/EventKit/Timeboxes/BaseTimeboxModel.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Player/User.h"

#include "Foundation/Describe.h"

// The events of the single timeboxes. Each has a class of its own, by which badges, popups and validators find it.
namespace Tarrowby {

// Must stay token for token like the macro in BaseTimeboxModel.h, as C++ accepts a second
// definition only if it is identical. The further arguments become public members of the class;
// commas in them do no harm, because __VA_ARGS__ puts them back.
#define TIMEBOX_MODEL(Class, ...)                                                                                      \
    class Class final : public BaseTimeboxModel {                                                                      \
    public:                                                                                                            \
        static void Describe(TypeDescription<Class> type) { type.Base<BaseTimeboxModel>(); }                           \
        __VA_ARGS__                                                                                                    \
    };                                                                                                                 \
    DESCRIBED_TYPE(Class, "Tarrowby." #Class)

// The class name also becomes text, here "Tarrowby.BoostACoinTimeboxModel", so renaming a class
// changes the name it is described by.
TIMEBOX_MODEL(BoostACoinTimeboxModel)
TIMEBOX_MODEL(BoostAMoveTimeboxModel)
TIMEBOX_MODEL(BoostATicketTimeboxModel)
TIMEBOX_MODEL(HappyHourTimeboxModel)
TIMEBOX_MODEL(PostLevelVideoAdRewardTimeboxModel)
TIMEBOX_MODEL(UnlimitedBeeTimeboxModel)
TIMEBOX_MODEL(UnlimitedBombTimeboxModel)
TIMEBOX_MODEL(UnlimitedBoosterTimeboxModel)
TIMEBOX_MODEL(UnlimitedColumnTimeboxModel)
TIMEBOX_MODEL(UnlimitedCrossTimeboxModel)
TIMEBOX_MODEL(UnlimitedEpicPetTokenTimeboxModel)
TIMEBOX_MODEL(UnlimitedLivesTimeboxModel)
TIMEBOX_MODEL(UnlimitedPlus2MovesTimeboxModel)
TIMEBOX_MODEL(UnlimitedPlus5MovesTimeboxModel)
TIMEBOX_MODEL(UnlimitedRainbowTimeboxModel)
TIMEBOX_MODEL(UnlimitedRowTimeboxModel)

// Only for players who have come so far.
constexpr int32_t BOOST_A_REWARD_FIRST_LEVEL = 46;
TIMEBOX_MODEL(
    BoostARewardTimeboxModel, bool IsActive() const override {
        // The timebox is asked first, so the user is looked up only while it is active. Level 45
        // gives false, level 46 true.
        return BaseTimeboxModel::IsActive() &&
               Norvex::ServiceRef<BaseUser>()->UnlockedLevel() >= BOOST_A_REWARD_FIRST_LEVEL;
    })

TIMEBOX_MODEL(
    DesperateBuyTimeboxModel,
    FeaturedEventType IsFeatured() const override { return FeaturedEventType(Number(IS_FEATURED, 3)); })

TIMEBOX_MODEL(
    StarterPackOfferTimeboxModel,
    FeaturedEventType IsFeatured() const override { return FeaturedEventType(Number(IS_FEATURED, 2)); } bool IsActive()
        const override { return BaseTimeboxModel::IsActive() && !IAgeGateService::IsKnownToBeUnderAge(); })

}
