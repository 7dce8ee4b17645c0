#pragma once

#include "Engine/UI/Desktop/GenericDataField.h"
#include "Foundation/FieldType.h"
#include "LevelEditor/Files/EditedFile.h"

#include <functional>
#include <set>
#include <unordered_map>

namespace LevelEditor {

// A row in the list of an asset's fields: which value it shows, and what can be done with it.
struct AssetRow {
    // The path of the value in the asset, such as "modelPrototype.scores[1]".
    std::string path;
    int32_t depth = 0;
    bool unfolds = false, isOpen = false;
    // Where the value is stored, and the list or map that contains it as an entry.
    Place place, container;
    std::string key;
    // Whether entries can be added to the value, and whether it is an entry itself that can be moved and removed.
    bool mayGrow = false, isEntry = false;
    // The identifier of the asset that the value refers to.
    std::string reference;
    // Writes the edited value into the asset. Returns false if the asset already has this value.
    std::function<bool()> write;
};

// Shows the fields of an asset as rows, including those within unfolded records, lists and maps. The rows come from the
// descriptions of the classes, so a new class needs no code here. Marks on the fields set other names, limits and
// tooltips.
//
// The objects of templates are read-only. Lists that are gathered from several files can only gain or lose entries in
// those files.
class AssetFields {
public:
    using Field = std::shared_ptr<Norvex::AbstractGenericDataField>;
    using Tooltip = std::function<std::string(std::string_view className, std::string_view field)>;

    // Shows the asset's fields. The file is null if the asset has none.
    void Show(DataAsset &asset, const EditedFile *file, Tooltip findTooltip = {});
    // Reads all values again. Fields that were shown before keep their row objects.
    void Refresh();

    const std::vector<Field> &Rows() const { return rows; }
    static const AssetRow &RowOf(const Norvex::AbstractGenericDataField &field);
    // The field with this path; null if there is none.
    Field Find(std::string_view path) const;

    // Folds or unfolds the row, for all assets of the same class.
    void SetOpen(const AssetRow &row, bool isOpen);
    // Shows only rows whose name or value contains the text, what is in them, and the rows that lead to them. An empty
    // text shows all rows.
    void SetFilter(std::string text);

    // Writes the value of an edited field into the asset, and returns the field's path. The path is empty if nothing
    // was edited, or if the value can't be written, which TakeProblem explains.
    std::string Write();
    std::string TakeProblem() { return std::exchange(problem, {}); }

    // Add, Duplicate, Remove and Move return the path of the entry that is to be selected afterwards.
    std::string Add(const AssetRow &list);
    std::string Duplicate(const AssetRow &entry);
    std::string Remove(const AssetRow &entry);
    // Moves the entry up or down by one; only for lists.
    std::string Move(const AssetRow &entry, int step);

private:
    class Names;
    class Builder;

    // Reads the value into the field at this place. If that fails, the field keeps its old value, and `problem` tells
    // why.
    void Read(const Place &place, const Value &value);
    // Takes out the rows that the filter doesn't find.
    void Filter();
    // Refreshes, and shows the row with this path whatever the filter is. Returns the path.
    std::string RefreshWith(const std::string &path);
    // Lets the callback change the entries of a list or map, as pairs of a key and a value. In lists the keys are
    // empty.
    template <typename F>
    void ChangeEntries(const Place &container, const F &change);

    Ref<DataAsset> asset;
    const EditedFile *file = nullptr;
    Tooltip tooltip;
    // The lists that are gathered from several files, as paths without indices.
    std::set<std::string> gathered;
    std::string filter;
    // While there is a filter: the paths of the rows that it has found so far, and of those that were folded since.
    std::set<std::string> found, folded;
    std::vector<Field> rows;
    std::unordered_map<std::string, Field> byPath;
    std::string problem;
};

// "movesLeft" becomes "Moves left".
std::string ReadableName(std::string_view name);

}
