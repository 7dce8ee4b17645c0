/*
 * Tells analytics how far a recipe has come: the number of its items is the required quantity, and
 * the attempts made are the current one. Each function casts the model itself, and answers with
 * zero or empty details if it isn't a recipe.
 */
#include "Game/EventKit/RecurringTasks/AnsweringQuestTracking.h"
#include "Game/LiveEvents/BakingClass/PastryClassQuestModels.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Reports a recipe to analytics.
class PastryClassQuestTrackingSub final : public AnsweringTaskQuestTracking {
public:
    int32_t GetRequiredQuantity(Norvex::IEventModel &model) const override {
        const auto *const recipe = dynamic_cast<const PastryClassRecipeQuestModel *>(&model);
        const List items = recipe ? recipe->Items() : nullptr;
        return items ? int32_t(items.Count()) : 0;
    }
    // Another model gives 0 here rather than an empty optional, so a quantity is reported in
    // either case.
    std::optional<int32_t> GetCurrentQuantity(Norvex::IEventModel &model) const override {
        const auto *const recipe = dynamic_cast<const PastryClassRecipeQuestModel *>(&model);
        return recipe ? int32_t(recipe->totalAttempts()) : 0;
    }
    Details GetData(Norvex::IEventModel &model) const override {
        const auto *const recipe = dynamic_cast<const PastryClassRecipeQuestModel *>(&model);
        // A recipe without items has no answer to report.
        return recipe && GetRequiredQuantity(model) > 0 ? AnswerOf(*recipe) : Details();
    }

    static void Describe(TypeDescription<PastryClassQuestTrackingSub> type) { type.Base<AnsweringTaskQuestTracking>(); }
};
DESCRIBED_TYPE(PastryClassQuestTrackingSub, "Tarrowby.PastryClassQuestTrackingSub")

}
