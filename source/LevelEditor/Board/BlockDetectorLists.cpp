/*
 * Builds the two goal lists from the block detector assets in the configured folder, and keeps
 * them for the whole process. Get creates a list at its first use: Make loads each detector, and
 * Describe turns those whose first element has the wanted setting into items. Find searches the
 * same lists. Icons are stored separately by detector name, so both lists share them, and Reset
 * drops lists and icons together.
 */
#include "LevelEditor/Board/BlockDetectorLists.h"

#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "MatchGame/Levels/BlockGoal.h"

namespace LevelEditor::BlockDetectorLists {

using MatchGame::BlockDetector;
using Flags = ElementSettingFlags;

namespace {

struct Lists {
    std::shared_ptr<Norvex::IconList> primary;
    std::shared_ptr<Norvex::IconList> secondary;
    // The key is the detector's name, so detectors of the same name share one icon.
    std::map<std::string, Ref<Sprite>, std::less<>> icons;
};
constinit ProcessWide<Lists> lists;

// The board element of the detector's first block; null if there is none.
BoardElementInfo *InfoOf(const BlockDetector &detector, PexlarConfigBoardInspector &config) {
    if (detector.blocks.empty())
        return nullptr;
    const BlockDetector::Block &first = detector.blocks.front();
    const MatchGame::NamedAsset *element = first.definition.Get();
    // The modifier counts only if the entry has no block definition.
    if (!element)
        element = first.modifier.Get();
    return element ? config.FindBoardElementInfo(element->Name()) : nullptr;
}

std::shared_ptr<Norvex::IconListItem> Describe(BlockDetector &detector, PexlarConfigBoardInspector &config,
                                               Flags flag) {
    const BoardElementInfo *const info = InfoOf(detector, config);
    if (!info || !info->IsSettingEnabled(flag))
        return nullptr;
    auto item =
        std::make_shared<Norvex::IconListItem>(detector.Name(), IconOf(detector), Ref<BlockDetector>(&detector));
    // Only localizedName gets the editor name. The item's name stays the asset's name, by which
    // Make sorts and Find compares.
    item->localizedName = detector.EditorName();
    return item;
}

std::shared_ptr<Norvex::IconList> Make(Flags flag) {
    std::vector<std::shared_ptr<Norvex::IconListItem>> items;
    PexlarConfigBoardInspector *const config = PexlarConfigBoardInspector::Current();
    // Get stores this empty list like a full one, so the configuration has to be current before
    // the first Get after a Reset.
    if (!config)
        return std::make_shared<Norvex::IconList>();
    const std::string &folder = config->goalSettings.BlockDetectorPath;
    // Tells the error message how far the loop got: empty while searching, then the path of the
    // asset being loaded, then the detector's name.
    std::string present;
    try {
        const std::vector<std::string> found = PexlarAssetDatabase::FindAssets("t:BlockDetector", {folder});
        if (found.empty())
            throw MissingReferenceError("The folder has no block detectors");
        for (const std::string &guid : found) {
            const std::string path = PexlarAssetDatabase::GUIDToAssetPath(guid);
            present = path;
            const Ref<DataAsset> asset = PexlarAssetDatabase::LoadMainAssetAtPath(path);
            auto *const detector = dynamic_cast<BlockDetector *>(asset.Get());
            if (!detector)
                continue;
            present = detector->Name();
            if (auto item = Describe(*detector, *config, flag))
                items.push_back(std::move(item));
        }
    } catch (const std::exception &error) {
        // An error ends the loop, but the items collected before it are still sorted and returned.
        PexlarConfig::Instance()->ShowNotifyAutohide(
            Format("Error found while handling Block Detector {0} in: {1}; Try Re-importing.\n\n{2}", present, folder,
                   error.what()),
            3, Norvex::NotifySequence::None, Norvex::InfoType::Error);
    }
    std::ranges::sort(items, {}, [](const auto &item) { return item->name; });
    return std::make_shared<Norvex::IconList>(std::move(items));
}

}

const std::shared_ptr<Norvex::IconList> &Get(bool isPrimary) {
    // A reference, so that the new list is stored in the cache. Callers get a reference to the
    // same pointer, which is null after Reset; to keep a list longer, they must copy the pointer.
    std::shared_ptr<Norvex::IconList> &list = isPrimary ? lists.Get().primary : lists.Get().secondary;
    if (!list)
        list = Make(isPrimary ? Flags::CanBePrimaryGoal : Flags::CanBeSecondaryGoal);
    return list;
}

BlockDetector *Find(std::string_view name, bool isPrimary) {
    for (const auto &item : *Get(isPrimary)) {
        if (item->name == name)
            return item->DataAs<Ref<BlockDetector>>().Get();
    }
    return nullptr;
}

Sprite *IconOf(const BlockDetector &detector) {
    // The palette shows icons of this size, so most of them exist already.
    constexpr Vector2 size(48, 48);
    // Creates an empty entry at the first request. Once it is filled, neither the configuration
    // nor the detector's blocks are looked at again until Reset.
    Ref<Sprite> &icon = lists.Get().icons[detector.Name()];
    PexlarConfigBoardInspector *const config = icon ? nullptr : PexlarConfigBoardInspector::Current();
    if (BoardElementInfo *const info = config ? InfoOf(detector, *config) : nullptr) {
        // InfoOf has found an element here, so blocks has a first entry.
        const auto shown = config->GetBoardElementItemDescription(info, size, detector.blocks.front().variantIndex);
        icon = shown ? shown->icon : nullptr;
    }
    // If the detector has no icon either, the entry stays empty and the next call tries again.
    if (!icon)
        icon = detector.Icon();
    return icon.Get();
}

void Reset() { lists.Get() = {}; }

}
