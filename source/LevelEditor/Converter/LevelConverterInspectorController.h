#pragma once

#include "Engine/UI/Desktop/FilteredListView.h"
#include "Engine/UI/Desktop/PexlarConsoleLogger.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "LevelEditor/Converter/LevelConverterDefinition.h"
#include "LevelEditor/Inspectors/PlainInspector.h"

#include <set>

namespace Norvex {
class PexlarDataTable;
}

namespace LevelEditor {

// Converts the levels of some folders into another folder, one in each frame. The LevelConverterDefinition tells how:
// its convertType names a built-in conversion, or a function of the game that PexlarConfigLevelConverter lists.
class LevelConverterInspectorController final : public AbstractInspectorController {
public:
    void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {}) override;
    void Refresh() override;
    bool OnSave() override;
    bool InWorkflow() const override { return Locked; }

    LevelConverterDefinition *converterSettings() const;
    // Lists the levels in the folders.
    void LoadLevels();
    // Converts the first selected level. With cycleAll the other selected levels follow or, if there are none, those
    // below it.
    void StartConversion();
    // Stops after the level that is being converted.
    void StopConversion();
    void SetLocked(bool is);

    static void Describe(TypeDescription<LevelConverterInspectorController> type);

protected:
    void OnDestroyed() override;

private:
    // --- Conversion run ---
    Routine ConvertAll(std::string outputFolder);
    Routine SaveAndRefresh();
    PexlarError PreProcessOp(const std::string &conversion);
    PexlarError ConvertOne(const std::string &conversion, const std::string &inputPath,
                           const std::string &outputFolder);
    PexlarError PostProcessOp(const std::string &conversion);
    PexlarError ProcessLevelsCustomPreOp(const std::string &conversion);
    PexlarError ProcessLevelsCustom(const std::string &conversion, const std::string &inputPath,
                                    const std::string &outputFolder);
    PexlarError ProcessLevelsCustomPostOp(const std::string &conversion);
    // Calls the game's function that is named `conversion` + `ending`, if there is one.
    PexlarError CallStep(const std::string &conversion, std::string_view ending, std::string_view message);
    PexlarError PreprocessLegacyLevels(const std::string &inputPath, const std::string &outputFolder);
    PexlarError BatchConvertLegacyLevels();
    PexlarError SetSearchMetaData(const std::string &path);
    void UpdateMetaFiles() const;
    void LogFailure(const std::string &what, const PexlarError &result);

    // --- Replacing blocks ---
    // If there is a problem, no file is written, and the result has the last problem.
    void MapLevelBlocks(const std::string &inputPath, const std::string &outputFolder, PexlarError &result);
    // Returns the level's text with its blocks and assets replaced as the settings map them; empty if the text is no
    // level.
    std::string ProcessComponentBlock(const std::string &body, PexlarError &result) const;
    void ConvertBoardStateDefinition(const Dictionary &document, PexlarError &result) const;
    void ConvertBlocksOnCells(const Dictionary &document, PexlarError &result) const;
    void ConvertBlockModelFactoryBlocks(const Dictionary &document, PexlarError &result,
                                        bool isBlockWeight = false) const;
    void ConvertBlockModelFactorySingleBlock(const Dictionary &block, PexlarError &result) const;
    void RenameBlock(const Dictionary &block, PexlarError &result) const;
    void MapIdentifier(const Dictionary &place, std::string_view key, PexlarError &result) const;
    // Reads the mappings from the current settings.
    void CollectMappers();

    Ref<PlainInspector> settingsInspector;
    Ref<CanvasGroup> settingsGroup;
    Ref<Norvex::FilteredListViewHelper> levelListView;
    Ref<Norvex::PexlarConsoleLogger> consoleLogger;
    // The built-in conversions leave this table empty.
    Ref<Norvex::PexlarDataTable> summaryDataTable;
    // Disabled during a run, while stopElements are only enabled then.
    std::vector<Ref<Selectable>> startElements;
    std::vector<Ref<Selectable>> stopElements;

    Ref<PexlarConfigLevelConverter> levelConverterConfig;
    std::map<std::string, LevelConverterDefinition::GuidMapper> assetMapperDict;
    std::map<std::string, LevelConverterDefinition::BlockDataMapper> blockMapperDict;
    // The files that this run has written.
    std::set<std::string> convertedFiles;
    std::vector<std::string> listedLevels;
    bool stopConversion = false;
    Routine run;
};

}
