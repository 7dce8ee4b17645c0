/*
 * Looks up a popup's model by id; without a manager, only an empty id passes.
 */
#include "Game/Achievements/IAchievementModel.h"

#include "Engine/Services/Services.h"

namespace Tarrowby {

bool IAchievementModelManager::HasModelOf(std::string_view popupId) {
    const Norvex::ServiceRef<IAchievementModelManager> models;
    return popupId.empty() || (models && models->GetById(popupId));
}

}
