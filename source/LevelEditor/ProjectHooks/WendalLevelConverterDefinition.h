/*
 * Extends the general level converter settings with the game's vocabulary: texts for its
 * conversions, for a way of renaming and for the keys of extra parameters. Each nested struct
 * inherits from its counterpart in the base, so general and game-specific names can be reached
 * through one type. The class adds no data of its own; a run is still set up through what the base
 * offers. The compiler catches a misspelt constant, but a text typed by hand elsewhere is checked
 * by nothing here.
 */
#pragma once

#include "LevelEditor/Converter/LevelConverterDefinition.h"

namespace LevelEditor {

// The settings for a run of the level converter, with the names of the game's own conversions. Users can choose those
// that the converter's configuration lists in perProjectRPCList.
class WendalLevelConverterDefinition final : public LevelConverterDefinition {
public:
    // Conversions are named by text and not by an enum, so a configuration can list them and the
    // game can add its own without a change to the base. Each text equals its constant's name. If
    // one is renamed, the entries in perProjectRPCList have to follow, or they no longer match. A
    // constant with the same name as one in ConvertType would hide it without an error.
    struct WendalConvertType : ConvertType {
        static constexpr std::string_view SetLevelHash = "SetLevelHash";
        static constexpr std::string_view SetSuggestedPets = "SetSuggestedPets";
        static constexpr std::string_view BreakAllPretzelGoals = "BreakAllPretzelGoals";
        static constexpr std::string_view SetNewLevelDifficulty = "SetNewLevelDifficulty";
        static constexpr std::string_view UseNewGameplayMechanics = "UseNewGameplayMechanics";
        static constexpr std::string_view GenerateTuningMoveCounts = "GenerateTuningMoveCounts";
        static constexpr std::string_view Generate4ColorDelta = "Generate4ColorDelta";
        static constexpr std::string_view CreateLevelTrainingData = "CreateLevelTrainingData";
        static constexpr std::string_view GenerateRegressionDataset = "GenerateRegressionDataset";
        static constexpr std::string_view GenerateLevelFeaturesDataset = "GenerateLevelFeaturesDataset";
        static constexpr std::string_view IdentifyIdenticalLevels = "IdentifyIdenticalLevels";
        static constexpr std::string_view GenerateAltRRLevels = "GenerateAltRRLevels";
        static constexpr std::string_view SwapCollectibles = "SwapCollectibles";
        static constexpr std::string_view IdentifyLevelEarliestReuse = "IdentifyLevelEarliestReuse";
        static constexpr std::string_view ReSaveAsset = "ReSaveAsset";
        static constexpr std::string_view RenameAsset = "RenameAsset";
        static constexpr std::string_view Generate3ColorDCWDelta = "Generate3ColorDCWDelta";
        static constexpr std::string_view FindOverlappingBlocks = "FindOverlappingBlocks";
        static constexpr std::string_view ModifyLevelGoals = "ModifyLevelGoals";
        static constexpr std::string_view NormalizeColorTable = "NormalizeColorTable";
        static constexpr std::string_view GenerateColorRatios = "GenerateColorRatios";
        static constexpr std::string_view DisableRCW = "DisableRCW";
        static constexpr std::string_view CustomFind = "CustomFind";
        static constexpr std::string_view ReplaceBlock = "ReplaceBlock";
        static constexpr std::string_view UpdateBoardDepth = "UpdateBoardDepth";
        static constexpr std::string_view MoveAsset = "MoveAsset";
        static constexpr std::string_view MigrateToModifierDefinition = "MigrateToModifierDefinition";
    };
    // As with the conversions, the text repeats the constant's name. The XXXX is part of the text,
    // and nothing in this header fills it in.
    struct WendalLevelRenameOptions : RenameOptions {
        static constexpr std::string_view LevelXXXXDefinition = "LevelXXXXDefinition";
    };
    // Keys of additionalParams.
    struct WendalParamKeys : ParamKeys {
        // The sheet keys come in pairs, an id ending in SheetId and a tab ending in SheetTab, so a
        // new sheet needs both. The keys say nothing about the type of a value: whoever reads a
        // parameter must know how to interpret it.
        static constexpr std::string_view TargetWRSheetId = "TargetWRSheetId";
        static constexpr std::string_view TargetWRSheetTab = "TargetWRSheetTab";
        static constexpr std::string_view RuwSheetId = "RuwSheetId";
        static constexpr std::string_view RuwSheetTab = "RuwSheetTab";
        static constexpr std::string_view DeltaSheetId = "DeltaSheetId";
        static constexpr std::string_view DeltaSheetTab = "DeltaSheetTab";
        static constexpr std::string_view ExclusionsSheetId = "ExclusionsSheetId";
        static constexpr std::string_view ExclusionsSheetTab = "ExclusionsSheetTab";
        static constexpr std::string_view MinTargetWRThreshold = "MinTargetWRThreshold";
        static constexpr std::string_view MoveDeltaRange = "MoveDeltaRange";
        static constexpr std::string_view NewMoveRange = "NewMoveRange";
        static constexpr std::string_view IncludeMoveDelta = "IncludeMoveDelta";
        static constexpr std::string_view IncludeFtue = "IncludeFtue";
        static constexpr std::string_view IncludeEOC = "IncludeEOC";
        static constexpr std::string_view RenameSetDelimiter = "RenameSetDelimiter";
        static constexpr std::string_view RenameDuplicate = "RenameDuplicate";
        static constexpr std::string_view RenameChunk1 = "RenameChunk1";
        static constexpr std::string_view RenameChunk2 = "RenameChunk2";
        static constexpr std::string_view Preview = "Preview";
        static constexpr std::string_view RenameSetABLabel = "RenameSetABLabel";
        static constexpr std::string_view Data1 = "Data1";
        static constexpr std::string_view Data2 = "Data2";
        static constexpr std::string_view Data3 = "Data3";
        static constexpr std::string_view Data4 = "Data4";
        static constexpr std::string_view ListOfBlocksToCount = "ListOfBlocksToCount";
        static constexpr std::string_view Depth = "Depth";
        static constexpr std::string_view MoveDestination = "MoveDestination";
    };

    static void Describe(TypeDescription<WendalLevelConverterDefinition> type);
};

}
