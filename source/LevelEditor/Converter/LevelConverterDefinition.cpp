#include "LevelEditor/Converter/LevelConverterDefinition.h"

#include "CommonSdk/Settings/ObjectEditor.h"
#include "Foundation/Describe.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Fields/TextChoices.h"
#include "LevelEditor/Fields/TextLines.h"

namespace LevelEditor {

using ConverterDefinition = LevelConverterDefinition;
using Kelvane::CommonSdk::ObjectEditorProperty;

std::vector<std::string> ConverterDefinition::BlockDataMapper::Initialize() {
    std::vector<std::string> repeated;
    variantDictionary.clear();
    for (const StringDataMapper &variant : variantMap) {
        if (!variantDictionary.try_emplace(variant.fromName, variant).second)
            repeated.push_back(variant.fromName);
    }
    return repeated;
}

void ConverterDefinition::Initialize() {
    initialLevelProcessing = true;
    paramDict.clear();
    for (const ParameterKvp &parameter : additionalParams)
        paramDict[parameter.key] = {parameter.value, parameter.scriptableAsset};
}

bool ConverterDefinition::GetParamValueString(const std::string &key, std::string &value) const {
    const auto found = paramDict.find(key);
    value = found == paramDict.end() ? "" : found->second.first;
    return found != paramDict.end();
}
bool ConverterDefinition::GetParamValueObject(const std::string &key, Ref<DataAsset> &value) const {
    const auto found = paramDict.find(key);
    value = found == paramDict.end() ? nullptr : found->second.second;
    return found != paramDict.end();
}

void PexlarConfigLevelConverter::Initialize() {
    rpcMap.clear();
    for (const PexlarFuncRPC &conversion : perProjectRPCList) {
        if (conversion.IsValid())
            rpcMap.try_emplace(conversion.funcName, conversion);
    }
}
const PexlarFuncRPC *PexlarConfigLevelConverter::FindRPC(const std::string &name) const {
    const auto found = rpcMap.find(name);
    return found == rpcMap.end() ? nullptr : &found->second;
}

void ConverterDefinition::ParameterKvp::Describe(TypeDescription<ParameterKvp> type) {
    type.Fields<&ParameterKvp::key, &ParameterKvp::value, &ParameterKvp::scriptableAsset>();
}
void ConverterDefinition::ConvertLegacyJsonOptions::Describe(TypeDescription<ConvertLegacyJsonOptions> type) {
    const auto names = [] { return std::vector<std::string>{std::string(RenameOptions::_Standard)}; };
    type.Field<&ConvertLegacyJsonOptions::renameOptions>("renameOptions", TextChoices{names})
        .Fields<&ConvertLegacyJsonOptions::createSubFolders>();
}
void ConverterDefinition::GuidMapper::Describe(TypeDescription<GuidMapper> type) {
    type.Fields<&GuidMapper::assetName, &GuidMapper::fromGuid, &GuidMapper::mapToAsset>();
}
void ConverterDefinition::StringDataMapper::Describe(TypeDescription<StringDataMapper> type) {
    type.Fields<&StringDataMapper::fromName, &StringDataMapper::toName>();
}
void ConverterDefinition::BlockDataMapper::Describe(TypeDescription<BlockDataMapper> type) {
    type.Fields<&BlockDataMapper::fromName, &BlockDataMapper::toName, &BlockDataMapper::variantMap>();
}

static std::vector<std::string> ConversionNames() {
    using ConvertType = ConverterDefinition::ConvertType;
    std::vector<std::string> names{std::string(ConvertType::_LevelBlockMapping),
                                   std::string(ConvertType::_SetSearchMetaData),
                                   std::string(ConvertType::_ConvertLegacyJsonToHostside)};
    const PexlarConfig *const config = PexlarConfig::Instance();
    const auto *const converter = config ? config->GetConfig<PexlarConfigLevelConverter>() : nullptr;
    for (const PexlarFuncRPC &conversion : converter ? converter->perProjectRPCList : std::vector<PexlarFuncRPC>())
        names.push_back(conversion.funcName);
    return names;
}

void ConverterDefinition::Describe(TypeDescription<LevelConverterDefinition> type) {
    const auto mark = [](std::string_view label, std::string_view tooltip) {
        return ObjectEditorProperty{.Label = label, .Tooltip = tooltip};
    };
    type.Base<DataAsset>()
        .Field<&ConverterDefinition::description>("description", mark("", "What it is for"), TextLines{3})
        .Field<&ConverterDefinition::inputLevelDirectories>(
            "inputLevelDirectories",
            mark("Folders", "The directories that are scanned for levels to convert, as full paths"))
        .Field<&ConverterDefinition::convertType>("convertType", mark("Conversion", "What is done with each level"),
                                                  TextChoices{&ConversionNames})
        .Field<&ConverterDefinition::cycleAll>("cycleAll",
                                               mark("", "If true, cycle all items from current item selected"))
        .Field<&ConverterDefinition::additionalParams>("additionalParams",
                                                       mark("Parameters", "per-function parameters"))
        .Field<&ConverterDefinition::replaceOriginalLevelAssets>(
            "replaceOriginalLevelAssets", mark("Replace originals", "For conversions of the game, which may read it"))
        .Field<&ConverterDefinition::outputDirectory>(
            "outputDirectory",
            mark("Output folder", "Where converted levels go: a folder of the content, or your downloads"))
        .Field<&ConverterDefinition::convertJsonOptions>("convertJsonOptions",
                                                         mark("Old levels", "per-project defined renaming"))
        .Field<&ConverterDefinition::levelAssetMapper>(
            "levelAssetMapper",
            mark("Assets", "Which assets take the place of others. Without a new one, an asset stays"))
        .Field<&ConverterDefinition::blockDataMapper>(
            "blockDataMapper",
            mark("Blocks", "Which blocks take the place of others. Without a new name, a block stays"))
        .Field<&ConverterDefinition::hostsideLevelDefinitionTypeName>(
            "hostsideLevelDefinitionTypeName",
            mark("Type of levels", "The type of assets that the levels are, for their icons"));
}
DESCRIBED_TYPE(LevelConverterDefinition, "LevelEditor.LevelConverterDefinition")

void PexlarConfigLevelConverter::RPCs::Describe(TypeDescription<RPCs> type) {
    type.Fields<&RPCs::preprocessLegacyLevelRPC, &RPCs::convertLegacyLevelRPC>();
}
void PexlarConfigLevelConverter::Describe(TypeDescription<PexlarConfigLevelConverter> type) {
    type.Base<PexlarAbstractConfig>()
        .Fields<&PexlarConfigLevelConverter::builtInRPCs, &PexlarConfigLevelConverter::perProjectRPCList>();
}
DESCRIBED_TYPE(PexlarConfigLevelConverter, "LevelEditor.PexlarConfigLevelConverter")

}
