/*
 * Answers lookups on the settings of the board editor: overlay colours, default spawners, the AI
 * that plays moves, and the block variant that fits a piece of a path. Most lookups search the
 * configured lists directly and fall back to a default or null when nothing matches. Path variants
 * are the exception: Initialize first turns the raw mappings into tables keyed by block name,
 * piece type and a hash of the directions, and GetVariantDef reads only those tables. The Describe
 * functions at the end list the fields of each settings type.
 */
#include "LevelEditor/Board/BoardInspectorSettings.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Hostside/Frames/Console.h"
#include "LevelEditor/Board/BoardEditingUtil.h"
#include "LevelEditor/Board/UserSettingsDefinitionBoardEditing.h"
#include "LevelEditor/MoveAI/MoveAI.h"

#include <algorithm>

namespace LevelEditor {

// --- Overlays ---

Color BoardInspectorOverlaySettings::OverlayEntry::GetColor(int32_t index, const Color &defaultColor) const {
    // The test for a negative index comes first, so the cast to size_t can't turn -1 into a huge
    // index. With three colors, indices 0 to 2 give an entry and 3 gives defaultColor.
    return index >= 0 && index < std::ssize(colors) ? colors[size_t(index)] : defaultColor;
}

// Clears only enableOverlay, which Describe doesn't list. The described field enabled keeps its
// value.
void BoardInspectorOverlaySettings::ResetOverlayVisibilty() {
    for (OverlayEntry &entry : overlayEntries)
        entry.enableOverlay = false;
}

bool BoardInspectorOverlaySettings::IsDefaultSpawner(std::string_view name) const {
    // Only the name asked for goes through StripBoardPrefix. The known names are compared whole,
    // apart from case, so a prefix left in the list would count as part of the name.
    const std::string wanted = ToLower(BoardEditingUtil::StripBoardPrefix(name));
    return std::ranges::any_of(defaultSpawnerNames, [&](const std::string &known) { return ToLower(known) == wanted; });
}

// The color is written in either case, so a caller may use it even when the result is false.
// Unlike IsDefaultSpawner, this compares the type exactly, including its case.
bool BoardInspectorOverlaySettings::TryGetSpawnerOverlayColor(std::string_view spawnerType, Color &color) const {
    const auto known = std::ranges::find(spawnerOverlaySettings, spawnerType, &SpawnerOverlaySetting::spawnerType);
    color = known == spawnerOverlaySettings.end() ? Color{0, 1, 0, 1} : known->overlayColor;
    return known != spawnerOverlaySettings.end();
}

// --- Goals ---

MoveAISettings *BoardGoalSetting::GetMoveAISettings(std::string_view gameMode) const {
    const auto known = std::ranges::find(moveAIOverrides, gameMode, &MoveAIOverrideInfo::gameMode);
    // An override without settings counts as no override. Only the first entry for a game mode is
    // looked at, so a later duplicate isn't tried. The result is null if the default isn't set
    // either.
    return known != moveAIOverrides.end() && known->moveAIOverride ? known->moveAIOverride.Get()
                                                                   : defaultMoveAISettings.Get();
}

std::unique_ptr<MoveAI> BoardGoalSetting::CreateMoveAI(std::string_view gameMode) const {
    const MoveAISettings *const settings = GetMoveAISettings(gameMode);
    std::unique_ptr<MoveAI> ai = settings ? settings->Create() : nullptr;
    // Covers both missing settings and a Create that returns nothing. The random AI is returned
    // before the user's quality is looked at, so that choice doesn't affect it.
    if (!ai)
        return MoveAI::CreateRandomAI();
    const MoveAISettings::AIQuality wanted = UserSettingsDefinitionBoardEditing::Instance().AIQuality;
    // UseBaseDef keeps the quality that Create gave the AI. Any other choice of the user replaces
    // it.
    if (wanted != MoveAISettings::AIQuality::UseBaseDef)
        ai->AiQuality = wanted;
    return ai;
}

// --- Paths ---

int32_t DirectionToVariantMaps::GetDirHash(const std::vector<Vector2Int> &directions) {
    // Unsigned arithmetic wraps around where signed overflow would be undefined, and negative
    // steps convert to it in a defined way. An empty path gives 1. The single step (1, 0) gives
    // 73856093 ^ 1 = 73856092, and (0, 1) gives 83492790.
    uint32_t hash = 1, factor = 1;
    for (const Vector2Int &step : directions) {
        hash ^= (uint32_t(step.x) * 73856093u ^ uint32_t(step.y) * 83492791u) * factor;
        // The growing factor makes the order count: the first step is multiplied by 1 and the
        // second by 10, so right then up hashes differently from up then right.
        factor *= 10;
    }
    return int32_t(hash);
}

void DirectionToVariantMaps::Initialize() {
    // Starting from empty tables lets this be called again after the raw maps change, without
    // stale variants or false reports of existing keys.
    blockDirectionMap.clear();
    for (const BlockDirectionMapper &mapper : blockDirectionRawMaps) {
        if (!mapper.blockDef || mapper.blockDef->Name().empty())
            continue;
        // Mappers whose blocks share a name add to the same tables.
        auto &tables = blockDirectionMap[mapper.blockDef->Name()];
        // The order must match the values of BlockType, because GetVariantDef uses the type as an
        // index into these tables.
        const std::array lists{&mapper.mappingInfo, &mapper.startMappingInfo, &mapper.endMappingInfo};
        for (size_t type = 0; type < lists.size(); type++) {
            for (const DirMapInfo &info : *lists[type]) {
                if (!info.toVariant)
                    continue;
                std::vector<Vector2Int> steps;
                for (MatchGame::Directions::Key direction : info.fromDirections)
                    steps.push_back(MatchGame::Directions::GetVector(direction));
                const int32_t hash = GetDirHash(steps);
                // emplace doesn't overwrite, so the first variant stays and the later one is only
                // reported. This happens when a list repeats the same directions, or when two
                // different paths share a hash.
                if (!tables[type].emplace(hash, info.toVariant).second)
                    Console::Error(Format("Blockdir mapping; key already exists {0}", hash));
            }
        }
    }
}

MatchGame::VariantDefinition *DirectionToVariantMaps::GetVariantDef(std::string_view blockName,
                                                                    const std::vector<Vector2Int> &directions,
                                                                    BlockType blockType) const {
    const auto tables = blockDirectionMap.find(blockName);
    if (tables == blockDirectionMap.end())
        return nullptr;
    const Variants &variants = tables->second.at(size_t(blockType));
    // Only the hash is compared, not the directions. They must therefore be in the same order, and
    // made of the same vectors, as those that Initialize hashed.
    const auto found = variants.find(GetDirHash(directions));
    return found == variants.end() ? nullptr : found->second.Get();
}

// Searches the raw list, so this works without Initialize. The first mapper of the block decides:
// if its RPC isn't valid, the result is null even if a later mapper has one. The pointer refers
// into the list and mustn't be kept across changes to it.
const PexlarFuncRPC *DirectionToVariantMaps::GetCustomRPC(std::string_view blockName) const {
    const auto mapper = std::ranges::find_if(blockDirectionRawMaps, [&](const BlockDirectionMapper &known) {
        return known.blockDef && known.blockDef->Name() == blockName;
    });
    return mapper != blockDirectionRawMaps.end() && mapper->customRPC.IsValid() ? &mapper->customRPC : nullptr;
}

// --- Descriptions ---

using PieceType = DirectionToVariantMaps::BlockType;
DESCRIBED_ENUM(PieceType, "LevelEditor.PathPieceType", {"Body", PieceType::Body}, {"Start", PieceType::Start},
               {"End", PieceType::End})

void BoardInspectorOverlaySettings::OverlayEntry::Describe(TypeDescription<OverlayEntry> type) {
    using Self = OverlayEntry;
    type.Fields<&Self::displayName, &Self::enabled, &Self::func, &Self::funcData, &Self::mutex, &Self::zPos,
                &Self::overlayTemplate, &Self::colors, &Self::icons, &Self::priority>();
}
void BoardInspectorOverlaySettings::SpawnerOverlaySetting::Describe(TypeDescription<SpawnerOverlaySetting> type) {
    type.Fields<&SpawnerOverlaySetting::spawnerType, &SpawnerOverlaySetting::overlayColor>();
}
void BoardInspectorOverlaySettings::Describe(TypeDescription<BoardInspectorOverlaySettings> type) {
    using Self = BoardInspectorOverlaySettings;
    type.Fields<&Self::overlayEntries, &Self::spawnerOverlaySettings, &Self::gridCellSize, &Self::defaultSpawnerNames,
                &Self::selectorColor>();
}
void MoveAIOverrideInfo::Describe(TypeDescription<MoveAIOverrideInfo> type) {
    type.Fields<&MoveAIOverrideInfo::gameMode, &MoveAIOverrideInfo::moveAIOverride>();
}
void BoardGoalSetting::Describe(TypeDescription<BoardGoalSetting> type) {
    using Self = BoardGoalSetting;
    type.Fields<&Self::BlockDetectorPath, &Self::defaultMoveAISettings, &Self::moveAIOverrides,
                &Self::availableBoardMovesHelperDefinition>();
}
void DirectionToVariantMaps::DirMapInfo::Describe(TypeDescription<DirMapInfo> type) {
    type.Fields<&DirMapInfo::fromDirections, &DirMapInfo::toVariant>();
}
void DirectionToVariantMaps::BlockDirectionMapper::Describe(TypeDescription<BlockDirectionMapper> type) {
    using Self = BlockDirectionMapper;
    type.Fields<&Self::blockDef, &Self::mappingInfo, &Self::startMappingInfo, &Self::endMappingInfo,
                &Self::customRPC>();
}
void DirectionToVariantMaps::Describe(TypeDescription<DirectionToVariantMaps> type) {
    // Only the raw maps are described. blockDirectionMap is derived from them and has to be
    // rebuilt by Initialize.
    type.Fields<&DirectionToVariantMaps::blockDirectionRawMaps>();
}
void BoardInspectorUISettings::Describe(TypeDescription<BoardInspectorUISettings> type) {
    using Self = BoardInspectorUISettings;
    type.Fields<&Self::cameraBackgroundColor, &Self::cameraZoomRange, &Self::isCameraOrthographic,
                &Self::cameraInitialSizeOrFOV, &Self::cameraDefaultZPos, &Self::flippedBoard,
                &Self::boardViewerLightTemplate, &Self::cameraZoomSpeed, &Self::directionVariantMapping,
                &Self::disableBMFDynamicWeights, &Self::createBoardTileMask, &Self::allowPartialLiquidLevels>();
}
void BoardViewerFixups::Describe(TypeDescription<BoardViewerFixups> type) {
    type.Fields<&BoardViewerFixups::spreadModeMaskTemplate>();
}
void AbstractsLevelSettings::Describe(TypeDescription<AbstractsLevelSettings> type) {
    type.Fields<&AbstractsLevelSettings::maxGeneratedLevels, &AbstractsLevelSettings::liquidGeneration>();
}
void GanLevelGenerationSettings::Describe(TypeDescription<GanLevelGenerationSettings> type) {
    type.Fields<&GanLevelGenerationSettings::trainingDataHashFilePath>();
}

}
