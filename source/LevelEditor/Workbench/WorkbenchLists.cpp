#include "LevelEditor/Workbench/WorkbenchLists.h"

#include "Foundation/ProcessState.h"
#include "LevelEditor/Board/BlockDetectorLists.h"
#include "LevelEditor/Board/ListViewBlockData.h"
#include "LevelEditor/Board/ListViewBlockModifierData.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"

#include <algorithm>

namespace LevelEditor::WorkbenchLists {

namespace {

template <typename T>
using Lists = std::vector<std::vector<T>>;

struct Kept {
    Lists<AssetTypeInfo> types;
    Lists<BlockDefInfo> blocks;
    Lists<ModifierDefInfo> modifiers;
};
constinit ProcessWide<Kept> kept;

// The list goes on with copies.
template <typename T>
void Keep(std::vector<T> &entries, Lists<T> &keptLists) {
    std::vector<T> copies = entries;
    if constexpr (std::derived_from<T, BoardElementInfo>) {
        for (T &copy : copies)
            copy.inspectorInstancesDB.clear();
    }
    keptLists.push_back(std::exchange(entries, std::move(copies)));
}

std::vector<Ref<PexlarAbstractConfig>> Parts() {
    const PexlarConfig *const workbench = PexlarConfig::Instance();
    return workbench ? workbench->configDB : std::vector<Ref<PexlarAbstractConfig>>();
}

}

void KeepEntries(std::string_view path) {
    for (const Ref<PexlarAbstractConfig> &part : Parts()) {
        if (!part || part->Identifier() + ".json" != path)
            continue;
        if (auto *const main = dynamic_cast<PexlarConfigMain *>(part.Get())) {
            Keep(main->assetTypes, kept.Get().types);
        } else if (auto *const board = dynamic_cast<PexlarConfigBoardInspector *>(part.Get())) {
            Keep(board->blockDefinitions, kept.Get().blocks);
            Keep(board->modifierDefinitions, kept.Get().modifiers);
        }
    }
}

bool TakeOver(const PexlarAssetPostprocessor::Paths &changed) {
    bool isMeant = false;
    for (const Ref<PexlarAbstractConfig> &part : Parts()) {
        if (!part || changed.empty() ||
            std::ranges::count(changed.front(), PexlarAssetDatabase::GetAssetPath(part.Get())) == 0)
            continue;
        isMeant = true;
        try {
            part->Initialize();
        } catch (const Error &error) {
            PexlarConfig::Instance()->ShowNotifyAutohide(part->Identifier() + ": " + error.Message(), 8,
                                                         Norvex::NotifySequence::None, Norvex::InfoType::Error);
        }
    }
    if (isMeant) {
        BlockDetectorLists::Reset();
        AbstractListViewBlockDataItem::ResetStatics();
        ListViewBlockModifierDataComponent::ResetStatics();
    }
    return isMeant;
}

}
