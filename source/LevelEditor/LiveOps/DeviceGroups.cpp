#include "LevelEditor/LiveOps/PexlarTavroManager.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Text.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"

// The tools for device groups. A tester's device belongs to a group, which decides what the device gets of the live
// configuration. The tools only use groups that were made with an API key.
namespace LevelEditor {

using ErrorType = PexlarError::ErrorType;
using GroupPtr = std::shared_ptr<TavroDeviceGroup>;
using GroupList = std::vector<GroupPtr>;

static PexlarError ListedGroups(const std::shared_ptr<const Tavro::Responses<TavroDeviceGroup>> &answer) {
    PexlarError result;
    if (!answer) {
        result.SetException("_GetResources: Invalid request or server error");
        return result;
    }
    GroupList groups;
    for (const Tavro::Response<TavroDeviceGroup> &response : Tavro::OrEmpty(answer->Data))
        groups.push_back(response.Data);
    result.data = Value::Box(std::move(groups));
    return result;
}

static ResultFuture ListGroups(ITavroService &service, const Tavro::ParamsGet &params) {
    return service.GetDeviceGroups(params)->Then(ListedGroups);
}

static std::string TextIn(const PexlarError &result) {
    return result.data.IsText() ? std::string(result.data.AsText()) : "";
}

ResultFuture PexlarTavroManager::GetDeviceGroupWithQuery(const std::string &query, const std::string &context,
                                                         int32_t timeoutMs) {
    const std::string about = context.empty() ? query : context;
    const auto choose = [about](PexlarError result) {
        const GroupList *const found = result.NoError() ? result.data.Unbox<GroupList>() : nullptr;
        if (!found || found->empty()) {
            if (result.errorType == ErrorType::Exception)
                result.data = Format("Device group with query {0} not found", about);
            else
                result.data = Format("_GetDeviceGroupWithQuery failed ({0}); context: ({1})", TextIn(result), about);
            return result;
        }
        const auto group = std::ranges::find_if(*found, [](const GroupPtr &each) {
            return each && Contains(each->CreatedBy.value_or(""), apiCreatedDeviceGroupSignature);
        });
        if (group == found->end()) {
            result.SetException(about + ": No valid/api device group found", ErrorType::Unsupported);
            return result;
        }
        if (found->size() > 1)
            Norvex::Services::GetLogger<PexlarTavroManager>().Warn(
                "Multiple device groups with context {0} found! Using first valid.", about);
        result.data = Value::Box(GroupPtr(*group));
        return result;
    };
    return Request([=](ITavroService &service) { return ListGroups(service, {.query = query, .timeout = timeoutMs}); })
        ->Then(choose);
}

ResultFuture PexlarTavroManager::GetDeviceGroup(const std::string &groupName, int32_t timeoutMs) {
    if (groupName.empty())
        return Failed("GetDeviceGroup: Invalid groupName");
    return GetDeviceGroupWithQuery("name = " + Tavro::ParamsGet::ToSqlLiteral(groupName), groupName, timeoutMs);
}

ResultFuture PexlarTavroManager::GetDeviceGroup(const std::optional<DeviceIdentifier> &identifier, int32_t timeoutMs) {
    const DeviceIdentifier device = identifier ? *identifier : GetDeviceIdentifier();
    if (!device.IsValid())
        return Failed("GetDeviceGroup: Invalid device identifier");
    return GetDeviceGroupWithQuery(device.ToQueryAnyString(), device.ToString(), timeoutMs);
}

ResultFuture PexlarTavroManager::GetAPIDeviceGroups(int32_t maxCount, int32_t timeoutMs) {
    const auto sort = [](PexlarError result) {
        const GroupList *const found = result.NoError() ? result.data.Unbox<GroupList>() : nullptr;
        if (found && !found->empty()) {
            GroupList groups = *found;
            std::ranges::sort(groups, {}, [](const GroupPtr &group) { return group->Name.value_or(""); });
            result.data = Value::Box(std::move(groups));
        } else {
            result.data = "(GetAPIDeviceGroups) " + TextIn(result);
        }
        return result;
    };
    return Request([=](ITavroService &service) {
               return ListGroups(service, {.query = Format("created_by LIKE '%{0}%'", apiCreatedDeviceGroupSignature),
                                           .limit = maxCount,
                                           .timeout = timeoutMs});
           })
        ->Then(sort);
}

ResultFuture PexlarTavroManager::SendDeviceGroup(bool isNew, const GroupPtr &group, int32_t timeoutMs,
                                                 const std::string &failure, const std::string &hintWhenRefused) {
    using Reply = std::shared_ptr<const Tavro::Response<TavroDeviceGroup>>;
    const auto send = [=](ITavroService &service) {
        const auto sent =
            isNew ? service.CreateDeviceGroup(group, timeoutMs) : service.PatchDeviceGroup(group, timeoutMs);
        return sent->Then([=](const Reply &reply) {
            PexlarError result;
            if (reply && reply->Data)
                result.data = Value::Box(GroupPtr(reply->Data));
            else
                result.SetException(failure + hintWhenRefused);
            return result;
        });
    };
    return Request(send)->Then([failure](PexlarError result) {
        if (result.errorType == ErrorType::TransportException)
            result.SetException(failure + ": " + TextIn(result));
        return result;
    });
}

ResultFuture PexlarTavroManager::CreateDeviceGroup(const std::string &groupName,
                                                   const std::optional<DeviceIdentifier> &identifier,
                                                   int32_t timeoutMs) {
    const DeviceIdentifier device = identifier ? *identifier : GetDeviceIdentifier();
    if (PexlarError problem; !device.IsValid(&problem))
        return Completed(problem);
    if (groupName.empty())
        return Failed("CreateDeviceGroup: Device group name is empty", ErrorType::InvalidFilename);

    const std::string hint = "; ensure identifier not used in another device group";
    const auto addDevice = [=, self = shared_from_this()](const PexlarError &lookup) {
        if (const GroupPtr group = lookup.data.UnboxShared<TavroDeviceGroup>()) {
            if (!group->AddIdentifier(device.type, device.identifier))
                return Completed(lookup);
            return self->SendDeviceGroup(false, group, timeoutMs, "(CreateDeviceGroup) Device group update failed",
                                         hint);
        }
        if (lookup.errorType == ErrorType::Unsupported)
            return Failed("(CreateDeviceGroup) Existing Device group '" + groupName + "' created with Tavro Web",
                          ErrorType::Unsupported);
        // After a failed lookup there may still be a group of that name, so none is created.
        if (!lookup.NoError())
            return Failed("(CreateDeviceGroup) " + TextIn(lookup), lookup.errorType);

        const std::string &user = UserSettingsDefinition::Instance().name;
        const auto group = std::make_shared<TavroDeviceGroup>();
        group->CreatedBy = group->UpdatedBy = user.empty() ? "Pexlar" : user;
        group->GameId = self->GameId();
        group->Name = groupName;
        group->Description = std::string(PEXLAR_DEVICE_GROUP_DESC);
        group->AddIdentifier(device.type, device.identifier);
        return self->SendDeviceGroup(true, group, timeoutMs, "(CreateDeviceGroup) Device group create failed", hint);
    };
    return GetDeviceGroup(groupName, timeoutMs)->Then(addDevice);
}

ResultFuture PexlarTavroManager::RemoveIdentifierFromDeviceGroup(const std::string &groupName,
                                                                 const std::optional<DeviceIdentifier> &identifier,
                                                                 int32_t timeoutMs) {
    const DeviceIdentifier device = identifier ? *identifier : GetDeviceIdentifier();
    if (PexlarError problem; !device.IsValid(&problem))
        return Completed(problem);
    if (groupName.empty())
        return Failed("RemoveIdentifierFromDeviceGroup: Device group name is empty", ErrorType::InvalidFilename);

    return GetDeviceGroup(groupName, timeoutMs)->Then([=, self = shared_from_this()](const PexlarError &lookup) {
        const GroupPtr group = lookup.data.UnboxShared<TavroDeviceGroup>();
        if (!group)
            return Failed("(RemoveIdentifier) Device group " + groupName + " not found");
        if (!group->RemoveIdentifier(device.type, device.identifier))
            return Failed(Format("(RemoveIdentifier) {0} not found in device group {1}", device.ToString(), groupName));
        return self->SendDeviceGroup(false, group, timeoutMs, "(RemoveIdentifier) Device group update failed", "");
    });
}

}
