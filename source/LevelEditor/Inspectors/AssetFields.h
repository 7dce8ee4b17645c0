#pragma once

#include "Engine/UI/Desktop/GenericDataField.h"
#include "Foundation/FieldType.h"
#include "LevelEditor/Files/EditedFile.h"

#include <functional>
#include <set>
#include <unordered_map>

namespace LevelEditor {

// What a row of an asset's fields stands for.
struct AssetRow {
    // "modelPrototype.scores[1]": names the place as long as the asset has it.
    std::string path;
    int32_t depth = 0;
    bool unfolds = false, isOpen = false;
    // Of the row's value, and of the list or map that it is an entry of.
    Place place, container;
    std::string key;
    // Entries may be added to it, and it may be moved and taken away.
    bool mayGrow = false, isEntry = false;
    // The asset that is referred to, as an identifier.
    std::string reference;
    // Takes over what its editor has written into the field. False where that is what the asset has already.
    std::function<bool()> write;
};

// The fields of an asset as rows of a list: its own, and those inside of all records, lists and maps that are unfolded.
// They are found by what the classes tell of themselves, so there is nothing to write for a new one. Marks on the
// fields give them other names, limits and tooltips.
//
// The objects of templates can only be looked at. What is gathered from other files is changed there; nothing comes or
// goes.
class AssetFields {
public:
    using Field = std::shared_ptr<Norvex::AbstractGenericDataField>;
    using Tooltip = std::function<std::string(std::string_view className, std::string_view field)>;

    // None is an asset without a file.
    void Show(DataAsset &asset, const EditedFile *file, Tooltip findTooltip = {});
    // Reads everything anew. What was there before stays the same row.
    void Refresh();

    const std::vector<Field> &Rows() const { return rows; }
    static const AssetRow &RowOf(const Norvex::AbstractGenericDataField &field);
    // None where it isn't shown.
    Field Find(std::string_view path) const;

    // What is unfolded stays so for all assets of the class.
    void SetOpen(const AssetRow &row, bool isOpen);
    // Shows only rows with this text in their names, and those on the way to them. Empty shows all.
    void SetFilter(std::string text);

    // Takes over what was edited, and gives its path. Empty where nothing was, or where a problem says why it can't be.
    std::string Write();
    std::string TakeProblem() { return std::exchange(problem, {}); }

    // These give the path of the entry that is to be selected then.
    std::string Add(const AssetRow &list);
    std::string Duplicate(const AssetRow &entry);
    std::string Remove(const AssetRow &entry);
    // Up or down by one; only in lists.
    std::string Move(const AssetRow &entry, int step);

private:
    class Names;
    class Builder;

    // What can't be read there changes nothing, and is a problem.
    void Read(const Place &place, const Value &value);
    // Changes the entries of a list, or of a map with their keys in front of them.
    template <typename F>
    void ChangeEntries(const Place &container, const F &change);

    Ref<DataAsset> asset;
    const EditedFile *file = nullptr;
    Tooltip tooltip;
    // Lists that other files add to, as paths without indices.
    std::set<std::string> gathered;
    std::string filter;
    std::vector<Field> rows;
    std::unordered_map<std::string, Field> byPath;
    std::string problem;
};

// "movesLeft" becomes "Moves left".
std::string ReadableName(std::string_view name);

}
