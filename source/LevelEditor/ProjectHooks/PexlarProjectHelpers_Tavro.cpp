/*
 * Turns the rows of a sheet into a JSON list of [path, value] pairs, in which values are JSON
 * where they parse as such, and puts it in place of %deltas in an action's template.
 */
#include "LevelEditor/ProjectHooks/PexlarProjectHelpers_Tavro.h"

#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "LevelEditor/Plugins/Hooks.h"

namespace LevelEditor {

// Spreadsheets write TRUE and FALSE. What is no JSON is a plain text.
static Value ValueOfCell(const std::string &cell) {
    const std::string lower = ToLower(cell);
    try {
        // Thus TRUE becomes the boolean true and 12 a number, while a word such as gold fails to
        // parse and stays text.
        return Json::Parse(lower == "true" || lower == "false" ? lower : cell);
    } catch (const JsonError &) {
        return cell;
    }
}

void PexlarProjectHelpers_Tavro::ProcessConfigChange(SyncInfo syncInfo, JsonText json,
                                                     Ref<PexlarTavroGSheetSyncSettings>, Logger logger) {
    List deltas;
    for (const Dictionary &row : syncInfo->rowData) {
        const std::string path = PexlarTavroGSheetSyncSettings::CellOf(row, "path");
        if (path.empty()) {
            logger("A row of " + syncInfo->ToString() + " has no path",
                   {.parentingBehavior = Norvex::LogParenting::AttachToParent});
            // The template is left untouched, with %deltas still in it, rather than filled with
            // only some rows.
            return;
        }
        deltas.Add(List{path, ValueOfCell(PexlarTavroGSheetSyncSettings::CellOf(row, "value"))});
    }
    // A percent sign in a value is no placeholder.
    *json = Replace(*json, "%deltas", Replace(Json::Stringify(deltas), "%", "\\u0025"));
}

void PexlarProjectHelpers_Tavro::Describe(TypeDescription<PexlarProjectHelpers_Tavro> type) {
    type.Mark(Hooks<&PexlarProjectHelpers_Tavro::ProcessConfigChange>());
}
DESCRIBED_TYPE(PexlarProjectHelpers_Tavro, "LevelEditor.PexlarProjectHelpers_Tavro")

}
