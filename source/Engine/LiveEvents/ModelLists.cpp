#include "Engine/LiveEvents/ModelLists.h"

#include "Foundation/FileMemory.h"
#include "Foundation/Json.h"
#include "Hostside/Device/ContentFolder.h"

namespace Norvex {

static void AddModels(const std::string &list, std::vector<std::string> &models) {
    const Value tree = Json::Parse(FileMemory::Read(ContentFolder() / (list + ".json")).value_or(""));
    for (const Value &entry : tree.AsDictionary()["entries"].AsList()) {
        // The entry of a user event is a dictionary, in which "modelTemplate" names the model.
        const Value model = entry.IsDictionary() ? entry.AsDictionary()["modelTemplate"] : entry;
        models.push_back((model.AsText().starts_with('#') ? list : "") + std::string(model.AsText()));
    }
}

std::vector<std::string> ListedModels(std::string_view list) {
    std::vector<std::string> models;
    FileMemory::Walk(ContentFolder(), "", [&](std::string_view prefix, const FileMemory::Folder &folder) {
        for (const auto &[name, kind] : folder.entries) {
            const std::string_view stem = std::string_view(name).substr(0, name.rfind('.'));
            if (!prefix.ends_with("/lists/") || !stem.ends_with(list))
                continue;
            try {
                AddModels(std::string(prefix).append(stem), models);
            } catch (const Error &) {
                // Ignored here, since the code that loads the list reports the error.
            }
        }
    });
    return models;
}

}
