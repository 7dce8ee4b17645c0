#pragma once

#include "Foundation/Asset.h"
#include "LevelEditor/Configuration/PexlarAbstractConfig.h"
#include "LevelEditor/Fields/EnablableItemInfo.h"

#include <map>

namespace LevelEditor {

// What a run of the level converter is to do. The game derives from it and from the classes of names, to add its own.
class LevelConverterDefinition : public DataAsset {
public:
    // The conversions that the converter has itself. All others are functions of the game.
    struct ConvertType {
        // Other blocks and other assets, see blockDataMapper and levelAssetMapper.
        static constexpr std::string_view _LevelBlockMapping = "_LevelBlockMapping";
        static constexpr std::string_view _SetSearchMetaData = "_SetSearchMetaData";
        static constexpr std::string_view _ConvertLegacyJsonToHostside = "_ConvertLegacyJsonToHostside";
    };
    struct RenameOptions {
        static constexpr std::string_view _Standard = "_Standard";
    };
    struct ParamKeys {};

    // Of additionalParams.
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

    // One asset in place of another. Without a target it is known, and stays.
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
    // One kind of block in place of another. Without a new name it is known, and stays.
    struct BlockDataMapper {
        std::string fromName;
        std::string toName;
        std::vector<StringDataMapper> variantMap;
        std::map<std::string, StringDataMapper> variantDictionary;

        // Gives the names that stand there twice. The first of them counts.
        std::vector<std::string> Initialize();
        static void Describe(TypeDescription<BlockDataMapper> type);
    };

    // Begins a run.
    void Initialize();
    // For the game's functions. False where there is no such parameter.
    bool GetParamValueString(const std::string &key, std::string &value) const;
    bool GetParamValueObject(const std::string &key, Ref<DataAsset> &value) const;

    std::string description;
    std::vector<IgnorableEnablableItemInfo> inputLevelDirectories;
    std::string convertType{ConvertType::_SetSearchMetaData};
    // Else only the selected level.
    bool cycleAll = false;
    std::vector<ParameterKvp> additionalParams;
    // For the game's functions.
    bool replaceOriginalLevelAssets = false;
    std::string outputDirectory;
    ConvertLegacyJsonOptions convertJsonOptions;
    std::vector<GuidMapper> levelAssetMapper;
    std::vector<BlockDataMapper> blockDataMapper;
    // The type of assets whose icon the list shows.
    std::string hostsideLevelDefinitionTypeName;

    // Until the first level of a run has been converted.
    bool initialLevelProcessing = false;
    std::map<std::string, std::pair<std::string, Ref<DataAsset>>> paramDict;

    static void Describe(TypeDescription<LevelConverterDefinition> type);
};

// The functions that convert levels.
class PexlarConfigLevelConverter final : public PexlarAbstractConfig {
public:
    struct RPCs {
        // For each level: the file, the folder for it, the ConvertLegacyJsonOptions.
        PexlarFuncRPC preprocessLegacyLevelRPC;
        // Once, after the last one: the console.
        PexlarFuncRPC convertLegacyLevelRPC;

        static void Describe(TypeDescription<RPCs> type);
    };

    std::string_view ConfigKey() const override { return "PexlarConfigLevelConverter"; }
    void Initialize() override;
    // The conversion of this name, or none.
    const PexlarFuncRPC *FindRPC(const std::string &name) const;

    RPCs builtInRPCs;
    // Conversions of the game. One gets the file, the folder for the new one, and the definition. Functions of its name
    // with "PreOp" and "PostOp" behind it are called before the first and after the last level, with the console.
    std::vector<PexlarFuncRPC> perProjectRPCList;

    static void Describe(TypeDescription<PexlarConfigLevelConverter> type);

private:
    std::map<std::string, PexlarFuncRPC> rpcMap;
};

}
