#include "GameServices/popup/BasePopupFactory.h"

#include "Foundation/Lenient.h"
#include "GameServices/data/Data.h"
#include "GameServices/popup/FileCachePopup.h"
#include "Hostside/Scene/SceneObject.h"

namespace gs::popup {

using data::Data;

static void AddTexts(std::vector<std::string> &files, const Dictionary &from,
                     std::initializer_list<std::string_view> keys) {
    for (const std::string_view key : keys) {
        const Value file = ValueAt(from, key);
        if (file.IsText())
            files.emplace_back(file.AsText());
    }
}

std::vector<std::string> BasePopupFactory::getFilesForEvent(const Dictionary &event) {
    std::vector<std::string> files;
    if (!event || !event.Has("popup"))
        return files;
    const auto popup = Data::Get<Dictionary>(event, "popup");
    if (ValueAt(popup, "type") == Value("interactive")) {
        AddTexts(files, popup, {"url"});
        // The button may be just `true`. Then it has no picture to fetch.
        AddTexts(files, DictionaryAt(popup, "deactivateBtn"), {"url"});
        return files;
    }
    for (const Value &asset : Data::Get<List>(popup, "assets"))
        AddTexts(files, Data::As(asset), {"url", "hitUrl", "overUrl"});
    return files;
}

Popup *BasePopupFactory::build(const std::string &eventId, const Dictionary &event) {
    const std::vector<std::string> files = getFilesForEvent(event);
    if (!filesValid(files))
        return nullptr;
    for (const std::string &file : files)
        LoadFile(file);

    const auto description = Data::Get<Dictionary>(event, "popup");
    const auto type = Data::Opt<std::string>(description, "type", "");
    SceneObject *object = SceneObject::New("ServerPopup-" + eventId);
    BasePopup *popup = nullptr;
    if (type == "social_panel" || type == "sale_panel")
        popup = object->AddComponent<SocialPanelPopup>();
    else
        popup = object->AddComponent<FileCachePopup>();
    try {
        popup->init(*this, eventId, description, files, *system);
    } catch (...) {
        Destroy(object);
        throw;
    }
    return popup;
}

}
