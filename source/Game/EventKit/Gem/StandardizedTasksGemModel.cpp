/*
 * Logs an error when an event's list of tasks can't be read as the wanted type, naming the
 * settings' class, the key and that type.
 */
#include "Game/EventKit/Gem/StandardizedTasksGemModel.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Format.h"

namespace Tarrowby {

void LogUnreadableTasks(const IDataProvider &settings, std::string_view key, std::string_view typeName) {
    Norvex::Services::GetLogger<ObjectDataWrapper>().Error(
        "GetData<T> Exception: Object of type {0} has property/member with key {1} but it is not of type {2}",
        Type::OfObject(settings).FullName(), key, typeName);
}

}
