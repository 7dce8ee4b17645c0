#pragma once

#include "Foundation/Asset.h"
#include "LevelEditor/Configuration/PexlarAbstractConfig.h"
#include "LevelEditor/Fields/EnablableItemInfo.h"

#include <map>

namespace LevelEditor {

// The settings for a run of the level converter. The game can derive from this class to add settings, and from
// ConvertType, RenameOptions and ParamKeys to add names.
class LevelConverterDefinition : public DataAsset {
public:
    // The names of the built-in conversions. Any other name stands for a function of the game.
    struct ConvertType {
        // Replaces blocks and assets, see blockDataMapper and levelAssetMapper.
        static constexpr std::string_view _LevelBlockMapping = "_LevelBlockMapping";
        static constexpr std::string_view _SetSearchMetaData = "_SetSearchMetaData";
        static constexpr std::string_view _ConvertLegacyJsonToHostside = "_ConvertLegacyJsonToHostside";
    };
    struct RenameOptions {
        static constexpr std::string_view _Standard = "_Standard";
    };
    struct ParamKeys {};

    // An entry of additionalParams.
    struct ParameterKvp {
        std::string key;
        std::string value;
        Ref<DataAsset> scriptableAsset;

        static void Describe(TypeDescription<ParameterKvp> type);
    };
    struct ConvertLegacyJsonOptions {
        std::string renameOptions{RenameOptions::_Standard};
        bool createSubFolders = false;

        static void Describe(TypeDescription<ConvertLegacyJsonOptions> type);
    };

    // Replaces one asset. Without a target the asset stays, and isn't reported as unknown.
    struct GuidMapper {
        std::string assetName;
        std::string fromGuid;
        Ref<DataAsset> mapToAsset;

        std::string mapToGuid() const { return mapToAsset ? mapToAsset->Identifier() : ""; }
        static void Describe(TypeDescription<GuidMapper> type);
    };
    struct StringDataMapper {
        std::string fromName;
        std::string toName;

        static void Describe(TypeDescription<StringDataMapper> type);
    };
    // Replaces one kind of block. Without a new name the block stays, and isn't reported as unknown.
    struct BlockDataMapper {
        std::string fromName;
        std::string toName;
        std::vector<StringDataMapper> variantMap;
        std::map<std::string, StringDataMapper> variantDictionary;

        // Returns names that are mapped twice. Only their first mapping is used.
        std::vector<std::string> Initialize();
        static void Describe(TypeDescription<BlockDataMapper> type);
    };

    // Call it before each run.
    void Initialize();
    // For the game's conversions: finds a value of additionalParams. Returns false if there is no such key.
    bool GetParamValueString(const std::string &key, std::string &value) const;
    bool GetParamValueObject(const std::string &key, Ref<DataAsset> &value) const;

    std::string description;
    std::vector<IgnorableEnablableItemInfo> inputLevelDirectories;
    std::string convertType{ConvertType::_SetSearchMetaData};
    // Whether to convert all levels from the selected one on, not only the selected one.
    bool cycleAll = false;
    std::vector<ParameterKvp> additionalParams;
    // Whether to replace the original levels. The built-in conversions ignore this; the game's own can read it.
    bool replaceOriginalLevelAssets = false;
    std::string outputDirectory;
    ConvertLegacyJsonOptions convertJsonOptions;
    std::vector<GuidMapper> levelAssetMapper;
    std::vector<BlockDataMapper> blockDataMapper;
    // The asset type of the levels. Its icon is shown beside each level in the converter's list.
    std::string hostsideLevelDefinitionTypeName;

    // True until the first level of a run has been converted.
    bool initialLevelProcessing = false;
    std::map<std::string, std::pair<std::string, Ref<DataAsset>>> paramDict;

    static void Describe(TypeDescription<LevelConverterDefinition> type);
};

// Configures the level converter: lists the functions that it calls.
class PexlarConfigLevelConverter final : public PexlarAbstractConfig {
public:
    struct RPCs {
        // Called for each level with (the file, the output folder, the ConvertLegacyJsonOptions).
        PexlarFuncRPC preprocessLegacyLevelRPC;
        // Called once, after the last level was preprocessed, to convert them all. Its only argument is the console.
        PexlarFuncRPC convertLegacyLevelRPC;

        static void Describe(TypeDescription<RPCs> type);
    };

    std::string_view ConfigKey() const override { return "PexlarConfigLevelConverter"; }
    void Initialize() override;
    // Returns the function in perProjectRPCList with this name, or null.
    const PexlarFuncRPC *FindRPC(const std::string &name) const;

    RPCs builtInRPCs;
    // The game's own conversions, called for each level with (the file, the output folder, the definition). Before the
    // first level and after the last, the function of the same class with "PreOp" or "PostOp" added to the name is
    // called with the console.
    std::vector<PexlarFuncRPC> perProjectRPCList;

    static void Describe(TypeDescription<PexlarConfigLevelConverter> type);

private:
    std::map<std::string, PexlarFuncRPC> rpcMap;
};

}
