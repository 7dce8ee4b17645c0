#pragma once

#include "Engine/Assets/TextAsset.h"
#include "LevelEditor/Configuration/PexlarAbstractConfig.h"
#include "LevelEditor/Files/GSheetInfo.h"

namespace LevelEditor {

// How the rows of spreadsheets become actions of the live configuration.
class PexlarConfigTavro final : public PexlarAbstractConfig {
public:
    // The names of schemas. The game derives from it and adds its own.
    struct ISchemaConstantSource {
        static constexpr std::string_view DEFAULT = "<Default>";

        virtual ~ISchemaConstantSource() = default;
    };

    // One for each sub type of a schema; the first of them counts.
    struct TavroActionTemplateProcessingInfo {
        std::string subType;
        std::string actionType;
        // The template's inputs, with words that begin with "%" for what the rows say.
        Ref<Norvex::TextAsset> templateJson;
        // Puts that in: (the action's sync info, the text, the settings, where to log)
        PexlarFuncRPC templateJsonProcessor;

        static void Describe(TypeDescription<TavroActionTemplateProcessingInfo> type);
    };

    struct SchemaInfo {
        std::string schema;
        int32_t actionStartRowNum = 2;
        // Sheet and tab come from the settings of each synchronisation.
        PexlarUtils::GSheetKeyValueInfo gSheetInfo;
        std::vector<TavroActionTemplateProcessingInfo> tavroActionTemplateProcessors;

        // None for a row that no processor is for.
        const TavroActionTemplateProcessingInfo *FindProcessor(std::string_view subType) const;

        static void Describe(TypeDescription<SchemaInfo> type);
    };

    // Only these types of actions can be made from a sheet.
    static const std::map<std::string, std::string, std::less<>> ACTIONTYPE_TO_TEMPLATEID;

    std::string_view ConfigKey() const override { return "PexlarConfigTavro"; }
    void Initialize() override {}

    // The first of this name, or none.
    const SchemaInfo *FindSchema(std::string_view schema) const;

    // That of all templates which are made from sheets.
    std::string actionTemplateVersion = "0";
    std::vector<SchemaInfo> tavroActionProcessingSchemas;

    static void Describe(TypeDescription<PexlarConfigTavro> type);
};

}
