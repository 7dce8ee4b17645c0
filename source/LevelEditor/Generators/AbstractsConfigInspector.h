#pragma once

#include "LevelEditor/Board/BaseConfigInspectorController.h"
#include "LevelEditor/Inspectors/GenericEnumerableDataInspectorController.h"

namespace LevelEditor {

// Edits which levels are generated from one level: what its placeholders may become, and how the boards are turned.
// Placeholders have definitions of their own in the same file.
class AbstractsConfigInspector final
    : public BaseConfigInspectorController<MatchGame::AbstractsConfig, GenericEnumerableDataInspectorController> {
public:
    using Definition = MatchGame::AbstractsBlockerDefinition;

    static constexpr std::string_view ABD_PREFIX = "abd_";
    static constexpr std::string_view ABD_NAME = "abd_{0}";
    static constexpr std::string_view ABD_GLOBAL_NAME = "abd_{0}_{1}";
    static constexpr std::string_view COPY_PREFIX = "Copy ";
    static constexpr std::string_view FIELD_ABD = "Abstract Block Definition";

    void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {}) override;

    // Makes the selected definition available to all levels, under a name that the user types.
    void OnExportABD();
    // Adds a copy of one of the definitions that all levels share.
    void OnImportABD();

    // The name for the next new definition in this file, such as "abd_3".
    std::string GetNextAvailableABDName() const;

    static void Describe(TypeDescription<AbstractsConfigInspector> type);

protected:
    void OnCreated() override;
    void SetDataSource() override;

private:
    using List = GenericEnumerableDataInspectorController;
    using Element = List::Element;

    void OnMiscDataChanged();
    void InitializeAbstractsListView(const Element &element, ListViewGenericData &fields);
    void OnItemDataChanged(const Element &element, const ListViewGenericData &fields);
    void SyncListDataSourceToModel(const std::vector<List::Item> &items);
    Element CreateNewABD();
    void RemoveABD(const Element &element);
    void SaveSoon();
    // Whether there is a folder for the definitions that all levels share. If not, tells the user what is missing.
    bool HasSharedFolder() const;
    void ExportAs(const Definition &definition, const std::string &name);

    std::vector<Ref<Definition>> DefinitionsInFile() const;

    Ref<ListViewGenericData> miscDataList;
    Ref<SceneObject> exportButton;
    // The next new definition is a copy of this one.
    Ref<Definition> globalABDToAdd;
};

}
