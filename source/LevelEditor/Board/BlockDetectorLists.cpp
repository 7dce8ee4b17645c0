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
    std::map<std::string, Ref<Sprite>, std::less<>> icons;
};
constinit ProcessWide<Lists> lists;

std::shared_ptr<Norvex::IconListItem> Describe(BlockDetector &detector, PexlarConfigBoardInspector &config,
                                               Flags flag) {
    // As large as in the palette, which has most of these pictures already.
    constexpr Vector2 size(48, 48);
    if (detector.blocks.empty())
        return nullptr;
    const BlockDetector::Block &first = detector.blocks.front();
    const MatchGame::NamedAsset *element = first.definition.Get();
    if (!element)
        element = first.modifier.Get();
    BoardElementInfo *const info = element ? config.FindBoardElementInfo(element->Name()) : nullptr;
    if (!info || !info->IsSettingEnabled(flag))
        return nullptr;
    // As players see it over the board.
    Ref<Sprite> icon = detector.Icon();
    const auto shown = icon ? nullptr : config.GetBoardElementItemDescription(info, size, first.variantIndex);
    if (shown)
        icon = shown->icon;
    auto item = std::make_shared<Norvex::IconListItem>(detector.Name(), icon.Get(), Ref<BlockDetector>(&detector));
    item->localizedName = detector.EditorName();
    return item;
}

std::shared_ptr<Norvex::IconList> Make(Flags flag) {
    std::vector<std::shared_ptr<Norvex::IconListItem>> items;
    PexlarConfigBoardInspector *const config = PexlarConfigBoardInspector::Current();
    if (!config)
        return std::make_shared<Norvex::IconList>();
    const std::string &folder = config->goalSettings.BlockDetectorPath;
    std::string present;
    try {
        const std::vector<std::string> found = PexlarAssetDatabase::FindAssets("t:BlockDetector", {folder});
        if (found.empty())
            throw MissingReferenceError("There are none");
        for (const std::string &guid : found) {
            const std::string path = PexlarAssetDatabase::GUIDToAssetPath(guid);
            present = path;
            const Ref<DataAsset> asset = PexlarAssetDatabase::LoadMainAssetAtPath(path);
            auto *const detector = dynamic_cast<BlockDetector *>(asset.Get());
            if (!detector)
                continue;
            present = detector->Name();
            if (auto item = Describe(*detector, *config, flag)) {
                lists.Get().icons.emplace(item->name, item->icon);
                items.push_back(std::move(item));
            }
        }
    } catch (const std::exception &error) {
        PexlarConfig::Instance()->ShowNotifyAutohide(
            Format("Error found while handling Block Detector {0} in: {1}; Try Re-importing.\n\n{2}", present, folder,
                   error.what()),
            3, Norvex::NotifySequence::None, Norvex::InfoType::Error);
    }
    return std::make_shared<Norvex::IconList>(std::move(items));
}

}

const std::shared_ptr<Norvex::IconList> &Get(bool isPrimary) {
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
    const auto known = lists.Get().icons.find(detector.Name());
    return known == lists.Get().icons.end() ? nullptr : known->second.Get();
}

void Reset() {
    lists.Get().primary = nullptr;
    lists.Get().icons.clear();
}

}
