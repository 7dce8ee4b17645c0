/*
 * Validators that ask about the state of achievements. The first two put their question to one
 * given model, while the featured validator searches what FindAchievements returns and needs no
 * model of its own.
 */
#include "Game/Achievements/AchievementValidators.h"

#include "Game/EventKit/IEventTraits.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(AchievementComponentValidator, AchievementModelRule, IAchievementModel &model) {
    return model.CanShowComponents();
}

RULE_VALIDATOR(AchievementModelActiveValidator, AchievementModelRule, IAchievementModel &model) {
    return model.IsActive();
}

class AchievementFeaturedValidator final : public AssetValidator {
public:
    bool IsValid() override {
        // One match is enough; with no achievements at all the answer is false.
        return std::ranges::any_of(FindAchievements<IAchievementModel>(), [&](IAchievementModel *model) {
            const auto featured = dynamic_cast<IFeaturedEvent *>(model);
            // Types are compared by identity, so a model of a derived class doesn't match, and an
            // unset achievementType matches nothing.
            return &Type::OfObject(*model) == achievementType && model->CanShowComponents() && featured &&
                   featured->IsFeaturedIn(feature);
        });
    }

    static void Describe(TypeDescription<AchievementFeaturedValidator> type) {
        type.Base<AssetValidator>()
            .Fields<&AchievementFeaturedValidator::achievementType, &AchievementFeaturedValidator::feature>();
    }

private:
    const Type *achievementType = nullptr;
    FeaturedEventType feature = FeaturedEventType::None;
};
DESCRIBED_TYPE(AchievementFeaturedValidator, "Tarrowby.AchievementFeaturedValidator")

}
