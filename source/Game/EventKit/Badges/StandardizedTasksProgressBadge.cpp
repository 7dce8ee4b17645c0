/*
 * Keeps the badge's icon in step with the quest that the badge shows, through Refresh.
 */
#include "Game/EventKit/Badges/StandardizedTasksProgressBadge.h"

#include "Game/EventKit/Quests/StandardizedTasksQuestModel.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

void StandardizedTasksProgressBadge::Refresh() {
    const auto *tasks = ModelAs<StandardizedTasksQuestModel>();
    // Until the badge has a tasks quest whose feature service is ready, the icon is left as it is,
    // since the task index is asked for only then.
    if (tasks && tasks->FeatureServiceReady())
        LoadIcon(*iconImage, tasks->GetDataFromTaskIndex(iconSpriteGuids, {}));
}

void StandardizedTasksProgressBadge::Describe(TypeDescription<StandardizedTasksProgressBadge> type) {
    type.Base<BaseQuestProgressBadge>()
        .Fields<&StandardizedTasksProgressBadge::iconImage, &StandardizedTasksProgressBadge::iconSpriteGuids>();
}
DESCRIBED_TYPE(StandardizedTasksProgressBadge, "Tarrowby.StandardizedTasksProgressBadge")

}
