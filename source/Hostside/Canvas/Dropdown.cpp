/*
 * Shows the chosen one of several options, and lets the player choose another from a list that is
 * built anew at each opening. Open copies the list's model, puts an invisible blocker right below
 * it in the sorting order, and copies one toggle for each option. Using an entry sets the value
 * and closes the list; a click on the blocker only closes it. Close destroys both objects, and
 * disabling the dropdown does the same.
 */
#include "Hostside/Canvas/Dropdown.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/Toggle.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"

#include <algorithm>

namespace Hostside {

// The list's place in the sorting order: over everything that a screen shows.
static constexpr int listOrder = 30'000;

void DropdownOption::Describe(TypeDescription<DropdownOption> type) {
    type.Fields<&DropdownOption::text, &DropdownOption::image>();
}

void Dropdown::Describe(TypeDescription<Dropdown> type) {
    type.Base<Selectable>()
        .Fields<&Dropdown::options, &Dropdown::value, &Dropdown::caption, &Dropdown::captionImage>()
        .Field<&Dropdown::listModel>("list")
        .Fields<&Dropdown::onValueChanged>();
}
DESCRIBED_TYPE(Dropdown, "Hostside.Dropdown")

// --- Options and choice ---

void Dropdown::SetOptions(std::vector<DropdownOption> newOptions) {
    options = std::move(newOptions);
    // Brings the value into the range of the new options. ShowChoice is still needed afterwards,
    // since the same index may now have another text or image.
    Set(value, false);
    ShowChoice();
}

void Dropdown::AddOptions(const std::vector<std::string> &texts) {
    std::vector<DropdownOption> all = options;
    for (const std::string &text : texts)
        all.push_back({text, {}});
    SetOptions(std::move(all));
}

const std::string &Dropdown::ChosenText() const {
    static const std::string none;
    // A value of -1 becomes a huge number as size_t, so one comparison covers both ends.
    return size_t(value) < options.size() ? options[size_t(value)].text : none;
}

void Dropdown::Set(int index, bool notifies) {
    // -1 means that nothing is chosen. With three options, 7 becomes 2; without options, 0 is
    // still allowed and ChosenText is empty.
    index = std::clamp(index, -1, std::max(int(options.size()) - 1, 0));
    if (std::exchange(value, index) == index)
        return;
    ShowChoice();
    if (!notifies)
        return;
    // Works on a copy and passes the index, so a handler that changes this dropdown alters neither
    // the remaining calls nor their argument.
    const EventList calls = onValueChanged;
    ValueChanged.Raise(index);
    calls.Invoke(index);
}

void Dropdown::ShowChoice() {
    if (caption)
        caption->SetText(ChosenText());
    Sprite *image = size_t(value) < options.size() ? options[size_t(value)].image.Get() : nullptr;
    if (captionImage) {
        captionImage->SetSprite(image);
        captionImage->SetEnabled(image);
    }
}

void Dropdown::OnEnabled() {
    Selectable::OnEnabled();
    ShowChoice();
}

void Dropdown::OnDisabled() {
    Close();
    Selectable::OnDisabled();
}

void Dropdown::OnFieldsChanged() {
    Selectable::OnFieldsChanged();
    ShowChoice();
}

void Dropdown::OnPointerClick(PointerEvent &event) {
    if (event.button == PointerButton::Left && MayBeUsed())
        Open();
}

// --- The list ---

SceneObject *Dropdown::CreateList(const SceneObject &model) {
    SceneObject *created = Instantiate(&model, model.GetTransform()->Parent());
    created->SetName(std::string(listName));
    created->SetActive(true);
    auto *canvas = created->GetOrAddComponent<Canvas>();
    canvas->SetOverridesSorting(true);
    // The list has to be at least in the highest layer of the canvases around it. Those not sorted
    // by themselves are skipped, since they are drawn as part of another.
    for (const Canvas *above : GetComponentsInParent<Canvas>()) {
        if (above->IsSortedByItself())
            canvas->SetSortingLayer(std::max(canvas->SortingLayer(), above->SortingLayer()));
    }
    canvas->SetSortingOrder(listOrder);
    created->GetOrAddComponent<GraphicRaycaster>();
    return created;
}

void Dropdown::Open() {
    if (IsOpen() || !listModel)
        return;
    list = CreateList(*listModel);
    AddBlocker(*list->GetComponent<Canvas>());
    if (Toggle *model = list->GetComponentInChildren<Toggle>(true)) {
        // The model is switched off only after it has been copied, and then no longer shows among
        // the entries.
        AddEntries(*model);
        model->Host()->SetActive(false);
    }
}

void Dropdown::SetListSorting(std::string_view layer, int order) {
    for (const Ref<SceneObject> &part : {list, blocker}) {
        if (Canvas *canvas = part ? part->GetComponent<Canvas>() : nullptr) {
            canvas->SetSortingLayer(layer);
            // The list comes first and the blocker gets one less: an order of 100 gives 100 and
            // 99.
            canvas->SetSortingOrder(order--);
        }
    }
}

void Dropdown::Close() {
    Destroy(list);
    Destroy(blocker);
    list = nullptr;
    blocker = nullptr;
}

void Dropdown::AddEntries(const Toggle &model) {
    for (int i = 0; i < int(options.size()); ++i) {
        const DropdownOption &option = options[size_t(i)];
        Toggle *entry = Instantiate(&model, model.GetTransform()->Parent());
        entry->Host()->SetName(option.text);
        if (Label *text = entry->GetComponentInChildren<Label>(true))
            text->SetText(option.text);
        const Transform *iconPlace = entry->GetTransform()->Find("Icon");
        if (Image *icon = iconPlace ? iconPlace->GetComponent<Image>() : nullptr) {
            icon->SetSprite(option.image.Get());
            icon->SetEnabled(bool(option.image));
        }
        // Set before the handler is added and without notifying, so marking the present choice
        // doesn't close the list.
        entry->SetOnWithoutNotify(i == value);
        // Ignores whether the toggle went on or off: clicking the chosen entry switches it off,
        // but should close the list as well.
        entry->ValueChanged.Add({this, [this, i](bool) {
                                     SetValue(i);
                                     Close();
                                 }});
    }
}

// Stretches over the whole root canvas, one place below the list, which makes it 29,999 at
// opening. Entries are thus hit before it, and everything else in the root's area behind it.
void Dropdown::AddBlocker(const Canvas &above) {
    auto *canvas = SceneObject::New("Blocker", above.Root()->GetTransform())->AddComponent<Canvas>();
    blocker = canvas->Host();
    canvas->GetRectTransform()->Stretch();
    canvas->SetOverridesSorting(true);
    canvas->SetSortingLayer(above.SortingLayer());
    canvas->SetSortingOrder(above.SortingOrder() - 1);
    blocker->AddComponent<GraphicRaycaster>();
    // Invisible, but gives the raycaster something to hit.
    blocker->AddComponent<Image>()->SetColor(Color::Clear);
    blocker->AddComponent<Button>()->Clicked.Add(Delegate(this, &Dropdown::Close));
}

}
