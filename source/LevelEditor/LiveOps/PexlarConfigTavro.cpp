#include "LevelEditor/LiveOps/PexlarConfigTavro.h"

#include "CommonSdk/Settings/ObjectEditor.h"
#include "Foundation/Describe.h"
#include "LevelEditor/Fields/TextChoices.h"

#include <algorithm>

namespace LevelEditor {

using Config = PexlarConfigTavro;
using Kelvane::CommonSdk::ObjectEditorProperty;

const std::map<std::string, std::string, std::less<>> Config::ACTIONTYPE_TO_TEMPLATEID{
    {"configChange", "raw-config-change"},
    {"pvp", "raw-pvp"},
    {"leaderboard", "raw-leaderboard"},
    {"gemEvent", "raw"},
    {"prefabSale", "raw"},
    {"sale", "raw"},
    {"webLink", "raw"},
    {"xpromo", "raw"},
    {"gift", "raw"},
    {"mapBadge", "raw"},
    {"crmCustomAction", "raw"},
};

template <typename T>
static const T *FindIn(const std::vector<T> &list, std::string_view name, std::string T::*field) {
    const auto found = std::ranges::find(list, name, field);
    return found == list.end() ? nullptr : &*found;
}

const Config::SchemaInfo *Config::FindSchema(std::string_view schema) const {
    return FindIn(tavroActionProcessingSchemas, schema, &SchemaInfo::schema);
}

const Config::TavroActionTemplateProcessingInfo *Config::SchemaInfo::FindProcessor(std::string_view subType) const {
    return FindIn(tavroActionTemplateProcessors, subType, &TavroActionTemplateProcessingInfo::subType);
}

static std::vector<std::string> ActionTypes() {
    std::vector<std::string> types;
    for (const auto &[type, templateId] : Config::ACTIONTYPE_TO_TEMPLATEID)
        types.push_back(type);
    return types;
}

void Config::TavroActionTemplateProcessingInfo::Describe(TypeDescription<TavroActionTemplateProcessingInfo> type) {
    using Self = TavroActionTemplateProcessingInfo;
    type.Field<&Self::subType>("subType",
                               ObjectEditorProperty{.Tooltip = "optional schema sub types; e.g. store names (Rira, "
                                                               "etc) for Economy schema"})
        .Field<&Self::actionType>("actionType", TextChoices{&ActionTypes})
        .Field<&Self::templateJson>(
            "templateJson", ObjectEditorProperty{.Tooltip = "Template json file with placeholders for replacement"})
        .Field<&Self::templateJsonProcessor>("templateJsonProcessor",
                                             ObjectEditorProperty{.Tooltip = "Function to process json template"});
}
DESCRIBED_TYPE(Config::TavroActionTemplateProcessingInfo,
               "LevelEditor.PexlarConfigTavro.TavroActionTemplateProcessingInfo")

void Config::SchemaInfo::Describe(TypeDescription<SchemaInfo> type) {
    type.Fields<&SchemaInfo::schema>()
        .Field<&SchemaInfo::actionStartRowNum>(
            "actionStartRowNum",
            ObjectEditorProperty{.Tooltip = "optional row number to start processing actions from (e.g. if there are "
                                            "header rows); default: 2",
                                 .MinValue = 1})
        .Field<&SchemaInfo::gSheetInfo>(
            "gSheetInfo",
            ObjectEditorProperty{.Tooltip = "how to retrieve info from Google Sheet; i.e. set up column start/end and "
                                            "additional value column names"})
        .Field<&SchemaInfo::tavroActionTemplateProcessors>(
            "tavroActionTemplateProcessors",
            ObjectEditorProperty{.Tooltip = "List of Tavro action template processors for this schema"});
}
DESCRIBED_TYPE(Config::SchemaInfo, "LevelEditor.PexlarConfigTavro.SchemaInfo")

void Config::Describe(TypeDescription<PexlarConfigTavro> type) {
    type.Base<PexlarAbstractConfig>().Fields<&Config::actionTemplateVersion, &Config::tavroActionProcessingSchemas>();
}
DESCRIBED_TYPE(PexlarConfigTavro, "LevelEditor.PexlarConfigTavro")

}
