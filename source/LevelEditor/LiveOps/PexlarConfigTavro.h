#pragma once

#include "Engine/Assets/TextAsset.h"
#include "LevelEditor/Configuration/PexlarAbstractConfig.h"
#include "LevelEditor/Files/GSheetInfo.h"

namespace LevelEditor {

// How the rows of spreadsheets become actions of the live configuration.
class PexlarConfigTavro final : public PexlarAbstractConfig {
public:
    // The names of schemas. The game derives from this struct and adds its own names.
    struct ISchemaConstantSource {
        static constexpr std::string_view DEFAULT = "<Default>";

        virtual ~ISchemaConstantSource() = default;
    };

    // How the template for one sub type of a schema is filled in. If there are several for the same sub type, only the
    // first one is used.
    struct TavroActionTemplateProcessingInfo {
        std::string subType;
        std::string actionType;
        // The JSON text to fill in. Placeholders such as "%name" stand for values from the sheet's rows.
        Ref<Norvex::TextAsset> templateJson;
        // Fills in the placeholders. Called with (the action's sync info, the text, the settings, the logger).
        PexlarFuncRPC templateJsonProcessor;

        static void Describe(TypeDescription<TavroActionTemplateProcessingInfo> type);
    };

    struct SchemaInfo {
        std::string schema;
        int32_t actionStartRowNum = 2;
        // The sheet's columns. The sheet itself and its tab are set by each synchronisation.
        PexlarUtils::GSheetKeyValueInfo gSheetInfo;
        std::vector<TavroActionTemplateProcessingInfo> tavroActionTemplateProcessors;

        // Null if there is no processor for the sub type.
        const TavroActionTemplateProcessingInfo *FindProcessor(std::string_view subType) const;

        static void Describe(TypeDescription<SchemaInfo> type);
    };

    // All types of actions that can be made from a spreadsheet, with the ids of their templates.
    static const std::map<std::string, std::string, std::less<>> ACTIONTYPE_TO_TEMPLATEID;

    std::string_view ConfigKey() const override { return "PexlarConfigTavro"; }
    void Initialize() override {}

    // The first schema with this name, or null.
    const SchemaInfo *FindSchema(std::string_view schema) const;

    // The template version that is sent with every action made from a spreadsheet.
    std::string actionTemplateVersion = "0";
    std::vector<SchemaInfo> tavroActionProcessingSchemas;

    static void Describe(TypeDescription<PexlarConfigTavro> type);
};

}
