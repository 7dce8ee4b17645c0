#include "GameServices/DescriptorBuilder.h"

#include "GameServices/data/Data.h"
#include "GameServices/util/PlatformUtils.h"
#include "Hostside/Frames/Console.h"

namespace gs {

namespace {

using util::PlatformUtils;

void MergeOver(const Dictionary &target, const Dictionary &appended) {
    for (const auto &[key, value] : appended) {
        Value &place = target.Slot(key);
        if (place.IsDictionary() && value.IsDictionary()) {
            MergeOver(place.AsDictionary(), value.AsDictionary());
        } else if (place.IsList() && value.IsList()) {
            for (const Value &item : value.AsList())
                place.AsList().Add(item.Clone());
        } else {
            place = value.Clone();
        }
    }
}

}

Dictionary ServerEndpoint::ToObj() const {
    const Dictionary endpoint{{"url", url}};
    if (port != -1)
        endpoint.Set("port", port);
    return endpoint;
}

DescriptorBuilder::DescriptorBuilder()
    : platform(PlatformUtils::GetPlatform()), config0{{"__gs", Dictionary()}},
      state0{{"currentLevel", 0},
             {"maxLevel", 0},
             {"hasPaid", 0},
             {"inventory", Dictionary()},
             {"ftue", Dictionary{{"level", 1}, {"updatedAt", 0}}},
             {"levels", Dictionary()}},
      asyncOps{{"asyncOps", Dictionary()}} {}

DescriptorBuilder &DescriptorBuilder::SetStore(system::PlatformOptions::STORE value) {
    return Set(store, system::PlatformOptions::GetStore(value));
}

DescriptorBuilder &DescriptorBuilder::SetAppId(int32_t value) { return Set(appId, ToText(value)); }

DescriptorBuilder &DescriptorBuilder::SetAppVersion(std::string value) {
    if (platform != PlatformUtils::PLATFORM_WEB && platform != PlatformUtils::PLATFORM_MAC)
        Console::Warning("Warning, setting app version is made automatically except for WEBGL or MAC!");
    return Set(appVersion, std::move(value));
}

DescriptorBuilder &DescriptorBuilder::AppendConfig0(const Dictionary &config) {
    MergeOver(config0, config);
    return *this;
}

DescriptorBuilder &DescriptorBuilder::AppendState0(const Dictionary &state) {
    MergeOver(state0, state);
    return *this;
}

DescriptorBuilder &DescriptorBuilder::AddAsyncOp(std::string_view name, const Value &className) {
    // The name is one key, dots included: that is how operations are looked up.
    asyncOps["asyncOps"].AsDictionary().Set(name, Dictionary{{"class", className}});
    return *this;
}

DescriptorBuilder &DescriptorBuilder::AddValue(std::string_view key, const Value &value) {
    if (data::Data::Has(customConfig, key))
        throw Error(Format("Custom config property {0} already exists", key));
    data::Data::Set(customConfig, key, value);
    return *this;
}

void DescriptorBuilder::Validate() const {
    const bool isWeb = platform == PlatformUtils::PLATFORM_WEB;
    const std::pair<bool, std::string_view> mandatory[] = {
        {version != StateVersion::Undefined, "version"},
        {gameId.has_value(), "game id"},
        {environment.has_value(), "environment"},
        {socialId || !isWeb, "social id"},
        {deviceId || isWeb, "device id"},
        {locale.has_value(), "locale"},
        {store.has_value(), "store"},
        {appId.has_value(), "appId"},
    };
    for (const auto &[isGiven, name] : mandatory) {
        if (!isGiven)
            throw Error(Format("Mandatory field missing: {0}", name));
    }
}

Dictionary DescriptorBuilder::PlatformValues() const {
    if (platform == PlatformUtils::PLATFORM_WEB || platform == PlatformUtils::PLATFORM_MAC)
        return {{"osVersion", platform}, {"socialId", ToValue(socialId)}, {"deviceIdentifier", ToValue(socialId)}};
    const Dictionary device = PlatformUtils::GetDeviceInfo();
    return {{"osVersion", data::Data::Opt<Value>(device, "osVersion", nullptr)},
            {"deviceModel", data::Data::Opt<Value>(device, "deviceModel", nullptr)},
            {"deviceIdentifier", ToValue(deviceId)}};
}

Dictionary DescriptorBuilder::Build() const {
    Validate();
    const Dictionary descriptor{
        {"version", version},
        {"gameId", *gameId},
        {"config0", Value(config0).Clone()},
        {"state0", Value(state0).Clone()},
        {"appVersion", appVersion && !appVersion->empty() ? *appVersion : PlatformUtils::GetAppVersion()},
        {"platform", platform},
        {"locale", *locale},
        {"store", *store},
        {"package", ToValue(package)},
        {"appId", *appId},
    };
    for (const Dictionary &layer : {PlatformValues(), environment->ToObj(), asyncOps, customConfig})
        MergeOver(descriptor, layer);
    return descriptor;
}

}
