#pragma once

#include "Game/Achievements/BaseAchievementTracking.h"

namespace Tarrowby {

// Tells analytics how a bakery's customers are served and its recipes baked.
class ZededaBakeryTracking final : public BaseAchievementTracking {
public:
    using TrackingData = std::map<std::string, std::string>;

    static constexpr const char *TASK_RECIPE_PROGRESS = "recipeProgress";
    static constexpr const char *CUSTOMER_ID = "customerId";
    static constexpr const char *CUSTOMER_TYPE = "customerType";
    static constexpr const char *QUEUE_ID = "queueId";
    static constexpr const char *TASK_REQUIRED_QUANTITY = "taskRequiredQuantity";
    static constexpr const char *TASK_CURRENT_QUANTITY = "taskCurrentQuantity";
    static constexpr const char *RECIPE_ID = "recipeId";
    static constexpr const char *TIMESTAMP = "ts";
    static constexpr const char *TASK_ZEDEDA_BAKERY = "ZivozirBakery";

    std::optional<std::string> GetTaskId(const IAchievementModel &) const override { return TASK_ZEDEDA_BAKERY; }

    // Both report an AchievementUpdateEvent. They move the entries that they know from `data` to the event's fields,
    // and send the others unchanged.
    void TrackCustomerProgress(const IAchievementModel &model, TrackingData &data) const;
    void TrackRecipeProgress(const IAchievementModel &model, TrackingData &data) const;

    static void Describe(TypeDescription<ZededaBakeryTracking> type);
};

}
