/*
 * Writes a notification's custom look and its extras as the JSON texts that travel to the phone.
 * Each look, collapsed or expanded, is a list of parameters that turn themselves into maps.
 * Layouts and backgrounds go through Set, which keeps one of each per list, while texts and images
 * are simply appended.
 */
#include "NotificationsSdk/NotificationWrapper.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Foundation/Json.h"

namespace Kelvane::NotificationsSdk {

Dictionary CustomizationParam::GetMap() const { return {{"type", ToText(type)}, {"id", id}, {"value", value}}; }

Dictionary CustomParamText::GetMap() const {
    const Dictionary map = CustomizationParam::GetMap();
    if (!color.empty())
        map.Set("color", color);
    return map;
}

// The types 0 and 1, layout and background, are turned away here, since appending them could put
// two of a kind in one list.
void CustomizationParams::AddParam(List &list, const Param &param) {
    if (param->type < CustomizationParam::TYPE_TEXT)
        CommonSdk::LoggerManager::GetLogger<CustomizationParams>().Warn(
            "Use SetLayout or SetBackground to set those types");
    else
        list.push_back(param);
}

template <typename T>
void CustomizationParams::Set(List &list, const std::string &value) {
    bool isSet = false;
    for (const Param &param : list) {
        if (!dynamic_cast<T *>(param.get()))
            continue;
        // The entry is changed in place. Copies of these parameters share it through the pointer
        // and see the new value too.
        param->value = value;
        isSet = true;
    }
    if (!isSet)
        list.push_back(std::make_shared<T>(value));
}
// The bodies are in this file while the header's setters call them, so each type that is used must
// be instantiated here or linking fails.
template void CustomizationParams::Set<CustomParamLayout>(List &list, const std::string &value);
template void CustomizationParams::Set<CustomParamBackground>(List &list, const std::string &value);

// Both keys are written even for empty lists, so an untouched object gives {"collapsed": [],
// "expanded": []}.
std::string CustomizationParams::Serialize() const {
    const auto maps = [](const List &params) {
        const Foundation::List written;
        for (const Param &param : params)
            written.Add(param->GetMap());
        return written;
    };
    return Json::Stringify(Dictionary{{"collapsed", maps(collapsed)}, {"expanded", maps(expanded)}});
}

std::string NotificationWrapper::SerializeExtraParams() const {
    // The badge count is always written, as a text: NoBadge gives "-1". The pictures are left out
    // when empty.
    const Dictionary extra{{"badgeCount", ToText(BadgeCount)}};
    if (!LargeIcon.empty())
        extra.Set("largeIcon", LargeIcon);
    if (!Attachment.empty())
        extra.Set("largeImage", Attachment);
    return Json::Stringify(extra);
}

}
