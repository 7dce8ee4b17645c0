/*
 * Builds a configuration tree from JSON files. ReadBaseConfiguration takes either a single file or
 * the files of all folders with one name, which it merges under their root keys. Both ways go
 * through ReadConfigurationFile, which parses a file, fills in gathered lists and can reuse an
 * earlier result if the text is the same.
 */
#include "Engine/Services/Configuration/BaseConfiguration.h"

#include "CommonSdk/Data/Data.h"
#include "Foundation/AssetLoader.h"
#include "Foundation/FileMemory.h"
#include "Foundation/Format.h"
#include "Foundation/GatheredLists.h"
#include "Foundation/Json.h"
#include "Foundation/RememberedTexts.h"
#include "Foundation/Text.h"

#include <unistd.h>

namespace Norvex {

Value ReadConfigurationFile(const AssetLoader &content, std::string_view file) {
    const std::string text = Require(content.LoadText(file), file);
    static auto &remembered = *new RememberedTexts<Value>;
    // The clone protects the remembered tree, since LayOver may merge other files into what is
    // returned.
    if (const Value *known = remembered.Find(file, text))
        return known->Clone();
    Value root;
    try {
        root = Kelvane::CommonSdk::JSON::Parse<Value>(text);
    } catch (const Error &error) {
        // Parses the text again, since only this parser knows the line of the error.
        try {
            Json::Parse(text);
        } catch (const JsonError &fault) {
            throw ConfigurationFileError(Format("{0}:{1}: {2}", file, fault.Line(), fault.Problem()));
        }
        // Reached only if the second parser accepts the text, so there is no line to name.
        throw ConfigurationFileError(Format("{0}: {1}", file, error.Message()));
    }
    if (root.IsDictionary())
        GatheredLists().Gather(root.AsDictionary(), content,
                               [](const std::string &part, int line, const std::string &problem) {
                                   throw ConfigurationFileError(Format("{0}.json:{1}: {2}", part, line, problem));
                               });
    // Gathered entries come from other files, so the same text here wouldn't prove that the result
    // is still current.
    if (!Contains(text, "\"gather\""))
        remembered.Add(file, text, root);
    // A copy, since the gathered entries may be shared with other lists.
    return root.Clone();
}

// Merges dictionaries; any other value replaces the one below.
static void LayOver(Value &below, const Value &above) {
    // Lists are replaced as a whole too: [2] over [1] gives [2], while {"y": 2} over {"x": 1}
    // keeps both keys.
    if (!below.IsDictionary() || !above.IsDictionary()) {
        below = above;
        return;
    }
    for (const auto &[key, value] : above.AsDictionary())
        LayOver(below.AsDictionary().Slot(key), value);
}

Dictionary ReadBaseConfiguration(const AssetLoader &content, std::string_view source,
                                 const std::set<std::string> &onlyRoots) {
    if (source.ends_with(".json"))
        return ReadConfigurationFile(content, source).AsDictionary();
    const Dictionary roots;
    for (const std::string &file : BaseConfigurationFiles(content, source)) {
        const std::string root = std::filesystem::path(file).stem();
        // Checked before reading, so a skipped file isn't parsed and can't fail.
        if (onlyRoots.empty() || onlyRoots.contains(root))
            LayOver(roots.Slot(root), ReadConfigurationFile(content, file));
    }
    return roots;
}

std::vector<std::string> BaseConfigurationFiles(const AssetLoader &content, std::string_view folderName) {
    std::vector<std::string> files;
    for (const std::string &folder : content.Folders()) {
        // Without a slash, rfind gives npos, and npos + 1 is 0, so the whole path is compared.
        if (std::string_view(folder).substr(folder.rfind('/') + 1) != folderName)
            continue;
        const std::shared_ptr<const FileMemory::Folder> listed = FileMemory::List(content.Root() / folder);
        for (const auto &entry : Require(listed, folder).entries) {
            // Skips unreadable files and broken links, which shouldn't keep the game from starting.
            std::string file = folder + "/" + entry.name;
            if (file.ends_with(".json") && access((content.Root() / file).c_str(), R_OK) == 0)
                files.push_back(std::move(file));
        }
    }
    // The order decides which value wins in a merge, so it mustn't depend on how the folders are
    // listed.
    std::ranges::sort(files);
    return files;
}

}
