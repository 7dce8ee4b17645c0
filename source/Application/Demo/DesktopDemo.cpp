/*
 * Fills a page of lists, a tree and a table with invented entries, all in OnStart. The tree holds
 * Folder objects and gets its rows and children through handlers, so it asks for them only when it
 * needs them. The table and the other lists are given their entries outright. Afterwards the page
 * changes through the user alone, who can expand folders or move an item from the kitchen to the
 * pantry.
 */
#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Engine/UI/Desktop/FilteredListView.h"
#include "Engine/UI/Desktop/ListViewIcons.h"
#include "Engine/UI/Desktop/PexlarDataTable.h"
#include "Engine/UI/Desktop/TreeView.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Fills the lists in the demo of the desktop's widgets with more entries than anybody will scroll through.
class DesktopDemo final : public Component {
public:
    static void Describe(TypeDescription<DesktopDemo> type) {
        using Self = DesktopDemo;
        type.Base<Component>()
            .Fields<&Self::tree, &Self::table, &Self::kitchen, &Self::pantry, &Self::layers, &Self::goals, &Self::rules,
                    &Self::pieces, &Self::icons>()
            .Field<&Self::folderIcon>("folder");
    }

private:
    // Serves for levels as well: a folder without children is a leaf and shows its sprite, while
    // the others show the folder icon.
    struct Folder : Target {
        std::string name;
        int sprite = 0;
        std::vector<std::shared_ptr<Folder>> children;
    };

    void OnStart() override {
        FillTree();
        FillTable();
        for (int i = 0; i < 10; ++i)
            layers->DataSource()->Add("Layer " + std::to_string(i));
        for (const char *goal :
             {"Strawberry tart", "Blueberry muffin", "Crate", "A goal with a name that is far too long"})
            goals->DataSource()->Add(goal);
        for (const char *rule : {"Matching", "Gravity", "Honey spreads", "Ice melts"})
            rules->DataSource()->Add(rule);
        static constexpr const char *kinds[] = {"Tart", "Muffin", "Macaron", "Eclair", "Croissant", "Cupcake"};
        // The first 40 items go to the kitchen and the other 20 to the unfiltered items of the
        // pieces. Ten of the 40 get the button, those with i = 1, 5, 9 and so on up to 37. The
        // first of them is called "Muffin 2".
        for (int i = 0; i < 60; ++i) {
            // Wraps around when there are fewer icons than items. There must be at least one.
            const Ref<Sprite> icon = icons[size_t(i) % icons.size()];
            auto item =
                std::make_shared<IconListItem>(std::string(kinds[i % 6]) + " " + std::to_string(i + 1), icon.Get());
            // A few items have a button that moves them to the pantry's list.
            if (i < 40 && i % 4 == 1)
                item->optionAction = {this, [this, name = item->name] {
                                          // Searches by name because the indexes shift when other
                                          // items leave, and the number in each name makes it
                                          // unique. An item that has already moved keeps its
                                          // action, but is no longer found here, so nothing
                                          // happens.
                                          const int index = kitchen->FindItem(name);
                                          if (index < 0)
                                              return;
                                          // Adds before it removes, since after RemoveAt the index
                                          // would stand for another item.
                                          pantry->DataSource()->Add((*kitchen->DataSource())[index]);
                                          kitchen->DataSource()->RemoveAt(index);
                                      }};
            (i < 40 ? kitchen->DataSource() : pieces->OriginalItems())->Add(item);
        }
    }

    void FillTree() {
        // The handlers are added before SetItems and Expand, because expanding a folder already
        // relies on them to fill in its children.
        tree->ItemDataBinding.Add([this](TreeItemDataBindingArgs &args) {
            const auto folder = TreeView::As<Folder>(args.item);
            if (folder->children.empty())
                args.row.SetIcon(icons[size_t(folder->sprite) % icons.size()].Get());
            else
                args.row.SetIcon(folderIcon.Get(), DesktopStyle::Current().colors.scrollbarHover);
            args.row.SetText(folder->name);
            args.hasChildren = !folder->children.empty();
            args.canDrag = true;
        });
        tree->ItemExpanding.Add([](TreeItemExpandingArgs &args) {
            // Fills in the children when the folder is first expanded. Later the tree has its own list of them.
            const auto &children = TreeView::As<Folder>(args.item)->children;
            if (args.children.empty())
                args.children.assign(children.begin(), children.end());
        });
        tree->ItemDoubleClick.Add([this](const TreeItem &item) { tree->ToggleExpanded(item); });
        tree->SetCanDrag(true);
        std::vector<std::shared_ptr<Folder>> roots;
        // Six roots, each with 17 episodes of 100 levels, make 6 * (1 + 17 + 1700) = 10,308
        // folders.
        for (const char *name : {"levels", "board", "powers", "economy", "events", "pexlar"}) {
            roots.push_back(NewFolder(name, 6));
            for (int episode = 1; episode <= 17; ++episode) {
                const auto folder = NewFolder("episode " + std::to_string(episode), 6);
                roots.back()->children.push_back(folder);
                // The numbers run on from one episode to the next: episode 1 has 101 to 200, and
                // episode 2 begins with 201.
                for (int level = 1; level <= 100; ++level)
                    folder->children.push_back(NewFolder("level " + std::to_string(episode * 100 + level), level));
            }
        }
        tree->SetItems(roots);
        // Goes from the top down, since a folder gets its children in the tree only when it is
        // expanded. This opens "levels" and "episode 2" and selects "level 204".
        tree->Expand(roots[0]);
        tree->Expand(roots[0]->children[1]);
        tree->SetSelectedItem(roots[0]->children[1]->children[3]);
    }
    static std::shared_ptr<Folder> NewFolder(std::string name, int sprite) {
        const auto folder = std::make_shared<Folder>();
        folder->name = std::move(name);
        folder->sprite = sprite;
        return folder;
    }

    void FillTable() {
        const std::vector<int> widths{150, 80, 80, 100, 240, 130};
        table->SetHeaderLabels({"Level", "Games", "Wins", "Win rate", "Notes", "Slowest goal"}, &widths);
        std::vector<PexlarDataTableRow> rows;
        for (int i = 0; i < 10'000; ++i) {
            const auto row = std::make_shared<PexlarDataTableItem>();
            // The remainders spread the values without chance, so the table is the same each time.
            // Games lie between 200 and 500, never 0, and wins are 20 to 98 percent of them,
            // rounded down. For i = 1 that is 237 games and 237 * 73 / 100 = 173 wins, a rate of
            // almost 73.
            const int games = 200 + i * 37 % 301;
            const int wins = games * (20 + i * 53 % 79) / 100;
            const float rate = float(wins) * 100 / float(games);
            GenericDataFieldOptions color;
            // Only low rates get a colour of their own, such as the first row with 40 wins in 200
            // games, which is 20 percent.
            if (rate < 35)
                color.MainColor = DesktopStyle::Current().colors.error;
            row->fields = {std::make_shared<GenericDataField<std::string>>("level " + std::to_string(i + 1)),
                           std::make_shared<GenericDataField<int32_t>>(games),
                           std::make_shared<GenericDataField<int32_t>>(wins),
                           std::make_shared<GenericDataField<float>>(rate, "", color),
                           std::make_shared<GenericDataField<std::string>>(
                               i % 4 ? "" : "Nobody has found the crate behind the honey yet"),
                           std::make_shared<GenericDataField<std::string>>(i % 3 ? "Crates" : "Macarons")};
            rows.push_back(row);
        }
        // Hands over all 10,000 rows in one call instead of adding them to the source one by one.
        table->DataSource()->Replace(std::move(rows));
    }

    Ref<TreeView> tree;
    Ref<PexlarDataTable> table;
    Ref<ListViewIcons> kitchen, pantry;
    Ref<ListViewString> layers, goals, rules;
    Ref<ListViewIconsWithFilter> pieces;
    std::vector<Ref<Sprite>> icons;
    Ref<Sprite> folderIcon;
};
DESCRIBED_TYPE(DesktopDemo, "Tarrowby.DesktopDemo")

}
