#pragma once

#include "Game/Achievements/AchievementsConfig.h"
#include "Game/Achievements/BaseAchievementModel.h"
#include "Game/Player/EventRecords/Achievements.h"
#include "Game/Player/User.h"

#include "Engine/Services/Services.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"

namespace Tarrowby {

// Makes a model that runs with this data, as the game would. If the id was used before, the model continues the stored
// record.
template <typename Model>
Owned<Model> MakeAchievement(const std::string &data, const std::string &id = "test") {
    const auto entry = std::make_shared<AchievementModelConfig>();
    entry->FromObject(Json::Parse(Format(R"({{"name": "Test", "isActive": true, "data": {0}}})", data)));
    entry->SetId(id);
    Achievements &records = *Norvex::ServiceRef<User>()->GetComponent<Achievements>();
    const auto record = records.Get(id);
    Owned<Model> model = CreateAsset<Model>(id);
    model->Initialize(id, entry, record ? record : records.CreateNew(entry.get()));
    return model;
}

}
