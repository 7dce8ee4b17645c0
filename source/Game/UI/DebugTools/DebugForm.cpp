/*
 * Builds the rows of debug tools from templates and connects them with functions that read and
 * write values. Each Add method lets a DebugRowMaker create or find the objects, stores a read
 * function in the row's shared state, connects the widget's events and calls Finish, which
 * registers the row and reads it for the first time. Later readings come from DebugFormRows, by
 * frame, by second, on enabling or on request. An edit runs the write function and then the action
 * from After, which may refresh, rebuild or close the page, so handles and references are checked
 * again after calls that can destroy objects.
 */
#include "Game/UI/DebugTools/DebugForm.h"

#include "Game/Achievements/IAchievementModel.h"
#include "Game/EventKit/Gem/IGemModel.h"
#include "Game/UI/DebugTools/DebugColumns.h"
#include "Game/UI/DebugTools/DebugFormRows.h"
#include "Game/UI/DebugTools/ModalAlert.h"

#include "Engine/LiveEvents/IPVPModelManager.h"
#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/LiveEvents/TimeboxModelManager.h"
#include "Engine/UI/Desktop/ComboBox.h"
#include "Engine/UI/Desktop/DesktopSlider.h"
#include "Engine/UI/Desktop/Foldouts.h"
#include "Engine/UI/Desktop/ListViewIcons.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/LayoutGroup.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Canvas/Toggle.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// --- Handles to rows ---

SceneObject *DebugRow::Object() const { return state ? state->control.Get() : nullptr; }

// Asks the control for its kinds of widget in turn and falls back on a label, since the other
// widgets may hold labels, too. A slider gives its number as text, which lets Number work for it
// as well.
std::string DebugRow::Text() const {
    const SceneObject *object = Object();
    if (!object)
        return {};
    if (const auto *field = object->GetComponent<TextField>())
        return field->Text();
    if (const auto *choice = object->GetComponent<ComboBox>())
        return choice->Text();
    if (const auto *slider = object->GetComponentInChildren<DesktopSlider>(true))
        return ToText(slider->Number());
    const auto *label = object->GetComponentInChildren<Label>(true);
    return label ? label->Text() : std::string();
}

// Text that isn't a whole number, an empty row and a destroyed control all give 0, so a caller
// can't tell them from a real 0.
int32_t DebugRow::Number() const { return TryParse<int32_t>(Text()).value_or(0); }

bool DebugRow::IsOn() const {
    const auto *toggle = Object() ? Object()->GetComponent<Toggle>() : nullptr;
    return toggle && toggle->IsOn();
}

// Gives -1 when nothing can be chosen here: the control is gone, or it is neither a ComboBox nor a
// list.
int DebugRow::Chosen() const {
    if (!Object())
        return -1;
    if (const auto *choice = Object()->GetComponent<ComboBox>())
        return choice->SelectedIndex();
    const auto *list = Object()->GetComponent<ListViewString>();
    return list ? list->SelectedIndex() : -1;
}

void DebugRow::Show(std::string_view text) const {
    if (Object())
        state->Show(text);
}

void DebugRow::State::Show(std::string_view text) {
    // Remembers the text in "shown", which TakeTyped later compares with the field's text to find
    // out whether the user has changed anything.
    if (auto *field = control->GetComponent<TextField>()) {
        shown = text;
        // Removes the limit for typing, which would also cut this text.
        field->SetCharacterLimit(0);
        field->SetTextWithoutNotify(text);
        // The limit grows to fit a longer text: with a limit of 5 and a text of 8, the field
        // allows 8 for now. TakeTyped still refuses an edit longer than 5.
        if (limit > 0)
            field->SetCharacterLimit(std::max(limit, int(text.size())));
    } else if (auto *choice = control->GetComponent<ComboBox>()) {
        choice->SetSelectedIndexWithoutNotify(choice->FindItem(text));
    } else if (auto *slider = control->GetComponentInChildren<DesktopSlider>(true)) {
        // Text that isn't a number moves the slider to 0. As with the other widgets, the change
        // isn't reported, so showing a value doesn't write it back.
        slider->SetValueWithoutNotify(float(TryParse<int32_t>(text).value_or(0)));
    } else if (auto *label = control->GetComponentInChildren<Label>(true)) {
        label->SetText(text);
    }
}

void DebugRow::Show(const DebugPicture &picture) const {
    if (Object())
        state->Show(picture);
}

void DebugRow::State::Show(const DebugPicture &picture) const {
    auto *sprite = control->GetComponentInChildren<Image>(true);
    auto *texture = control->GetComponentInChildren<RawImage>(true);
    sprite->SetSprite(picture.sprite.Get());
    texture->SetTexture(picture.texture.Get());
    // An image without content is switched off, so an empty DebugPicture hides both of them.
    sprite->Host()->SetActive(bool(picture.sprite));
    texture->Host()->SetActive(bool(picture.texture));
}

void DebugRow::SetUsable(bool is) const {
    if (!Object())
        return;
    // This is only one of the conditions that ShowUsable combines: a row allowed here stays
    // disabled while it has no value or its own "usable" function says no.
    state->mayBeUsed = is;
    state->ShowUsable();
}

// Hides the whole line, so that a caption and the step buttons vanish along with the control.
void DebugRow::SetShown(bool is) const {
    if (state && state->line)
        state->line->SetActive(is);
}

void DebugRow::Refresh() const {
    if (Object())
        state->Refresh();
}

void DebugRow::State::Refresh() {
    // Cleared first, so that the row counts as having no value if the reading doesn't get to its
    // end. A row without a read function has a value.
    hasValue = false;
    UnlessMissing([this] { hasValue = !read || read(); });
    ShowUsable();
    if (color)
        UnlessMissing([this] { ShowColor(); });
}

void DebugRow::State::ShowColor() const {
    const Color shade = color();
    // The control is checked again here because the reading in Refresh may have destroyed it.
    // Labels named "Hint" keep their own colour.
    for (Label *label : control ? control->GetComponentsInChildren<Label>(true) : std::vector<Label *>())
        if (label->Name() != "Hint")
            label->SetColor(shade);
}

void DebugRow::State::ShowUsable() const {
    if (!control)
        return;
    bool isUsable = mayBeUsed && hasValue;
    // "usable" is asked only if the row could be used otherwise. If the call doesn't finish, the
    // row is disabled.
    if (isUsable && usable && !UnlessMissing([&] { isUsable = usable(); }))
        isUsable = false;
    // Goes through the line rather than the control, which also reaches the "-" and "+" buttons
    // beside a field.
    for (Selectable *widget : line->GetComponentsInChildren<Selectable>(true)) {
        auto *field = dynamic_cast<TextField *>(widget);
        if (isFixed && field)
            field->SetReadOnly(true);
        // In a fixed row, a text field stays interactable but read-only, while the other widgets
        // are disabled.
        widget->SetInteractable(isUsable && (!isFixed || field));
    }
}

std::string_view DebugPart::Name() const { return state && state->place ? state->place->Name() : std::string_view(); }

// Empties the place and runs the build function again. The place itself stays, so the part keeps
// its position among its siblings and its name for later calls of Refresh.
void DebugPart::Rebuild() const {
    if (!state || !state->place)
        return;
    Transform &place = *state->place->GetTransform();
    // The children have to go at once, because the loop counts on ChildCount falling with each
    // round.
    while (place.ChildCount() > 0)
        DestroyImmediate(place.Child(0)->Host());
    state->build(*state->place);
}

// --- All rows of a tool or a part ---

void DebugFormRows::Describe(TypeDescription<DebugFormRows> type) { type.Base<Component>(); }
DESCRIBED_TYPE(DebugFormRows, "Tarrowby.DebugFormRows")

// Goes through a copy of the list, since a row may destroy the page.
void DebugFormRows::Refresh() {
    const auto present = rows;
    for (const auto &row : present)
        if (row->control)
            row->Refresh();
}

// Finds the rows object of the whole tool by passing over those of parts, which AddPart marks with
// isPart. Without such an object above, this one stands in for it.
DebugFormRows &DebugFormRows::OfTool() {
    for (DebugFormRows *above : GetComponentsInParent<DebugFormRows>(true))
        if (!above->tool.isPart)
            return *above;
    return *this;
}

// Rows are read again, but parts are rebuilt. Names that match neither are ignored, since
// DebugFormBase::Refresh hands the same list to each rows object of the tool.
void DebugFormRows::Refresh(const std::vector<std::string> &names) {
    for (const std::shared_ptr<DebugRow::State> &row : rows)
        if (row->control && std::ranges::count(names, row->control->Name()))
            row->Refresh();
    for (const DebugPart &part : parts)
        if (std::ranges::count(names, part.Name()))
            part.Rebuild();
}

// Reads the rows again, since a tool in a folded group may have been built long before it is shown.
void DebugFormRows::OnEnabled() {
    if (tool.isOnCanvas)
        Refresh();
}

// Sets the texts' colours again, since the texts have taken the colours of their style when the page was first shown.
void DebugFormRows::OnStart() {
    for (const std::shared_ptr<DebugRow::State> &row : rows)
        if (row->control && row->color)
            UnlessMissing([&row] { row->ShowColor(); });
}

// The list is emptied before the first action runs, so no action can run twice.
void DebugFormRows::OnDestroyed() {
    for (const Action &end : std::exchange(ends, {}))
        end();
}

// Runs the steps first and then reads the rows, so rows that are due show what the steps have just
// changed.
void DebugFormRows::OnUpdate() {
    secondsPassed += FrameTime::UnscaledDelta();
    const bool isNewSecond = secondsPassed >= 1;
    // Keeps the remainder, so that the beat doesn't drift: 1.02 leaves 0.02. The cap stops a long
    // pause from being made up for: after 5.3 seconds, 1 is left, which makes one extra beat in
    // the next frame instead of four.
    if (isNewSecond)
        secondsPassed = std::min(secondsPassed - 1, 1.0f);
    const auto isDue = [isNewSecond](ReadAgain when) {
        return when == ReadAgain::EveryFrame || (when == ReadAgain::EverySecond && isNewSecond);
    };
    // An action may destroy this component, so "self" is tested before each access to the lists.
    // The loops use indices because an action may also add entries, which can move the contents of
    // a vector.
    const Ref<DebugFormRows> self = this;
    // The action is copied into the call, so it stays alive even if it changes the list or
    // destroys the page.
    for (size_t i = 0; self && i < steps.size(); ++i)
        if (isDue(steps[i].when))
            UnlessMissing([action = steps[i].action] { action(); });
    for (size_t i = 0; self && i < rows.size(); ++i) {
        // The shared pointer keeps the row's state alive while it is read, even if the reading
        // destroys the page.
        const std::shared_ptr<DebugRow::State> row = rows[i];
        const auto *field = row->control ? row->control->GetComponent<TextField>() : nullptr;
        // A field that is being typed into is left alone.
        if (isDue(row->reads) && row->control && !(field && field->IsFocused()))
            row->Refresh();
    }
}

// --- The page ---

DebugFormBase::DebugFormBase(SceneObject &root, DebugFormRows &rows) : root(&root), rows(&rows) {}

// Uses the rows object that is already there, if any, so that several forms on one object add to
// the same list.
DebugForm DebugFormBase::On(SceneObject &root) {
    return {DebugFormBase(root, *root.GetOrAddComponent<DebugFormRows>()), {}};
}

// Collects the rows objects of the tool and its parts, whichever of them the caller's form belongs
// to. The result holds Refs rather than pointers because refreshing one entry may destroy others.
static std::vector<Ref<DebugFormRows>> AllOfTool(const Ref<DebugFormRows> &rows) {
    std::vector<Ref<DebugFormRows>> all;
    if (rows)
        for (DebugFormRows *part : rows->OfTool().GetComponentsInChildren<DebugFormRows>(true))
            all.emplace_back(part);
    return all;
}

void DebugFormBase::Refresh() const {
    for (const Ref<DebugFormRows> &part : AllOfTool(rows))
        if (part)
            part->Refresh();
}

// A part that gets rebuilt here loses its old rows object, which is then skipped in the list. The
// new one isn't in the list, but its rows were read when they were made.
void DebugFormBase::Refresh(const std::vector<std::string> &names) const {
    for (const Ref<DebugFormRows> &part : AllOfTool(rows))
        if (part)
            part->Refresh(names);
}

// The action is copied before the call, because it may destroy the rows object that holds it.
// Close does the same.
void DebugFormBase::Rebuild() const {
    if (const Action rebuild = rows ? rows->tool.rebuild : Action())
        rebuild();
}

void DebugFormBase::Close() const {
    if (const Action close = rows ? rows->tool.close : Action())
        close();
}

// The step belongs to the rows object of this form. For a form of a part, it therefore ends when
// the part is rebuilt, and the build function has to add it again.
void DebugFormBase::RunEveryUpdateUntilClosed(Action action) const {
    if (rows)
        rows->AddStep(ReadAgain::EveryFrame, std::move(action));
}
void DebugFormBase::RunEverySecondUntilClosed(Action action) const {
    if (rows)
        rows->AddStep(ReadAgain::EverySecond, std::move(action));
}
// Runs when the rows object is destroyed. In a part, that is also the case at each rebuild, which
// makes this the place to undo what the build function has set up.
void DebugFormBase::AtEnd(Action action) const {
    if (rows)
        rows->AddEnd(std::move(action));
}

// --- Making the objects of rows ---

static SceneObject &AddPiece(const SceneObject &parent, std::string_view template_, std::string_view name) {
    // The template is loaded by its path, and the copy gets the name by which FindBelow and
    // Refresh look for it.
    const Ref<SceneObject> piece = ContentLoader::Current().Load<SceneObject>(template_);
    SceneObject &copy = *Instantiate(piece, parent.GetTransform());
    copy.SetName(std::string(name));
    return copy;
}

// Searches depth first and returns the first match, so a name deep within an early child wins over
// the same name in a later child. The root itself isn't compared.
static SceneObject *FindBelow(const SceneObject &root, std::string_view name) {
    for (const Transform *child : root.GetTransform()->Children()) {
        if (child->Name() == name)
            return child->Host();
        if (SceneObject *found = FindBelow(*child->Host(), name))
            return found;
    }
    return nullptr;
}

static bool StandsInRow(const SceneObject &parent) { return parent.GetComponent<HorizontalLayoutGroup>() != nullptr; }

// Changes just the flexible part of the width and keeps the others, so the objects in a row divide
// the space that is left over.
static void ShareRoom(const SceneObject &object) {
    using enum RectTransform::Axis;
    auto *element = object.GetOrAddComponent<LayoutElement>();
    LayoutLength width = element->Length(Horizontal);
    width.flexible = 1;
    element->SetLength(Horizontal, width);
}

// Creates the objects of a row, or uses the object that the tool's layout has for it.
class DebugRowMaker {
public:
    DebugRowMaker(const DebugRowOptions &options, const Ref<SceneObject> &root, const Ref<DebugFormRows> &rows)
        : options(options), root(root), rows(rows) {
        // The options are copied into the state as far as later refreshes need them, because the
        // state outlives the maker.
        state->usable = options.usable;
        state->color = options.color.read;
        state->reads = options.reads;
    }

    // Returns the row's control; null if the page is destroyed.
    SceneObject *Make(std::string_view template_, std::string_view caption = {}) {
        if (!root || !rows)
            return nullptr;
        // The search begins at the tool's own object, not at this form's root, so a part can use
        // objects from anywhere in the tool's layout. Without a name or a layout, new objects are
        // made.
        SceneObject *known =
            options.name.empty() || !rows->tool.hasLayout ? nullptr : FindBelow(*rows->OfTool().Host(), options.name);
        state->line = known ? known : root.Get();
        if (!known && !caption.empty()) {
            state->line = &AddPiece(*root, "debug/form/Line", "Line");
            Label &label = *state->line->GetComponentInChildren<Label>(true);
            label.SetText(caption);
            if (StandsInRow(*root))
                ShareRoom(*state->line);
        }
        // An object from the layout is used as it is: it gets no line, no caption and no new name.
        state->control = known ? known : &AddPiece(*state->line, template_, options.name);
        // Without a caption, the control is its own line. Otherwise SetShown would hide the root
        // with all its rows.
        if (state->line == root)
            state->line = state->control;
        // A nameless row is named after its caption or the last piece of the template's path:
        // "debug/form/Picture" gives "Picture".
        if (options.name.empty())
            state->control->SetName(
                std::string(caption.empty() ? template_.substr(template_.rfind('/') + 1) : caption));
        // With a caption, the line has got its share of the room above, so this is for a control
        // that stands directly in the row.
        if (!known && state->line == state->control && StandsInRow(*root))
            ShareRoom(*state->control);
        return state->control.Get();
    }
    SceneObject &AddBeside(std::string_view template_, std::string_view name) const {
        return AddPiece(*state->line, template_, name);
    }

    // Registers the row and reads it once, so the read function and isFixed have to be set before
    // this call. Without a control, the result is an empty row, whose methods do nothing.
    DebugRow Finish() {
        if (!state->control)
            return {};
        rows->Add(state);
        state->Refresh();
        return DebugRow(state);
    }

    // Returns the action that follows a successful edit. It does nothing if the edit has destroyed the page.
    std::function<void()> After(const DebugFormBase &page) const {
        // Copies what it needs, as the maker is gone by the time of an edit. The named rows come
        // first, since rebuilding or closing may destroy them. If "then" asks for nothing more,
        // just the edited row is read again, and only on a canvas.
        return [page, then = options.then, names = options.refreshes, row = std::weak_ptr(state),
                isOnCanvas = rows && rows->tool.isOnCanvas] {
            if (!names.empty())
                page.Refresh(names);
            if (then == AfterEdit::Refresh)
                page.Refresh();
            else if (then == AfterEdit::Rebuild)
                page.Rebuild();
            else if (then == AfterEdit::Close)
                page.Close();
            else if (const auto edited = row.lock(); edited && isOnCanvas)
                edited->Refresh();
        };
    }

    // These refer to the arguments of the Add method and the members of its form, so a maker
    // mustn't outlive that call, and event handlers mustn't capture it.
    const DebugRowOptions &options;
    const Ref<SceneObject> &root;
    const Ref<DebugFormRows> &rows;
    const std::shared_ptr<DebugRow::State> state = std::make_shared<DebugRow::State>();
};

DebugRow DebugFormBase::AddText(TextReader read, const DebugRowOptions &options) const {
    DebugRowMaker row(options, root, rows);
    row.Make("ui/desktop/text/Wrapped");
    // The function is stored in the state itself, so it holds a plain pointer. A shared pointer
    // would form a cycle and keep the state alive forever.
    if (read)
        row.state->read = [read = std::move(read), state = row.state.get()] {
            const std::optional<std::string> text = read();
            // A missing text is shown as empty, and the false result makes Refresh disable the
            // row.
            state->Show(text.value_or(""));
            return text.has_value();
        };
    return row.Finish();
}

DebugRow DebugFormBase::AddTitle(std::string_view text, const DebugRowOptions &options) const {
    // There is no read function, so the text set below stays through later refreshes.
    const DebugRow row = AddText({}, options);
    if (row)
        row.Object()->GetComponentInChildren<Label>(true)->SetBold(true);
    row.Show(text);
    return row;
}

DebugRow DebugFormBase::AddPicture(std::function<std::optional<DebugPicture>()> read,
                                   const DebugRowOptions &options) const {
    DebugRowMaker row(options, root, rows);
    SceneObject *control = row.Make("debug/form/Picture");
    if (!control)
        return {};
    // The picture is square: one size serves for both axes, 128 unless the options give a height.
    const float size = options.height > 0 ? options.height : 128;
    for (const auto axis : {RectTransform::Axis::Horizontal, RectTransform::Axis::Vertical})
        control->GetComponent<LayoutElement>()->SetLength(axis, {size, size, 0});
    if (read)
        row.state->read = [read = std::move(read), state = row.state.get()] {
            const std::optional<DebugPicture> picture = read();
            state->Show(picture.value_or(DebugPicture()));
            return picture.has_value();
        };
    return row.Finish();
}

// --- Fields ---

// Writes the typed text. If the text is refused and putsBack is true, the field shows the old text again.
static void TakeTyped(DebugRow::State &row, const std::string &typed,
                      const std::function<bool(const std::string &)> &write, const std::function<void()> &after,
                      bool putsBack) {
    // Leaving a field unchanged writes nothing. This also keeps a field that writes at every key
    // from writing the same text again when editing ends.
    if (typed == row.shown)
        return;
    bool isTaken = false;
    // Both texts are copied, because the write function may refresh the row and change "shown" or
    // the field's text during the call.
    const std::string before = row.shown;
    const std::string text = typed;
    if (row.limit == 0 || text.size() <= size_t(row.limit))
        UnlessMissing([&] { isTaken = write(text); });
    if (isTaken) {
        // If the write function has made the row show something else, that text is kept: when
        // "250" is typed and the row was refreshed to "100" in the process, "shown" stays "100".
        if (row.shown == before)
            row.shown = text;
        // Comes last, since it may destroy the page.
        after();
    } else if (putsBack && row.control) {
        // The write function may have destroyed the field, hence the check of the control before
        // this.
        row.control->GetComponent<TextField>()->SetTextWithoutNotify(row.shown);
    }
}

// Makes a text field, with "-" and "+" buttons if the options have a step. Without a write
// function, the field only shows its value and gets no buttons.
DebugRow DebugFormBase::AddField(std::string_view caption, FieldKind kind, TextReader read, TextWriter write,
                                 const DebugRowOptions &options) const {
    DebugRowMaker row(options, root, rows);
    const bool hasSteps = options.step != 0 && root;
    const bool isFixed = !write || !options.typed;
    const std::string_view line = isFixed ? "debug/form/Fixed" : "ui/desktop/controls/Field";
    // The buttons need a line to stand in, and Make creates one only for a caption, so a blank
    // stands in for an empty one.
    SceneObject *control = row.Make(kind == FieldKind::Lines ? "ui/desktop/controls/Area" : line,
                                    caption.empty() && hasSteps ? " " : caption);
    if (!control)
        return {};
    TextField &field = *control->GetComponentInChildren<TextField>(true);
    // The field may sit below the object from the template. DebugRow and State::Show look for a
    // TextField on the control itself, so the control is moved to it.
    row.state->control = field.Host();
    if (kind == FieldKind::Lines)
        control->GetComponent<LayoutElement>()->SetLength(RectTransform::Axis::Vertical,
                                                          {options.height, options.height, -1});
    if (!options.hint.empty())
        if (auto *hint = FindBelow(*control, "Hint"))
            hint->GetComponent<Label>()->SetText(options.hint);
    field.SetCharacterLimit(options.limit);
    row.state->limit = options.limit;
    field.SetReadOnly(isFixed);
    // Differs from the line above on purpose of the buttons: a field that can't be typed into but
    // has a write function is read-only, while its "-" and "+" stay usable.
    row.state->isFixed = !write;
    DebugRow::State *state = row.state.get();
    if (read)
        row.state->read = [read, state] {
            const std::optional<std::string> text = read();
            state->Show(text.value_or(""));
            return text.has_value();
        };
    if (!write)
        return row.Finish();
    const std::function<void()> after = row.After(*this);
    const bool countsAtOnce = options.counts == EditCounts::AtEveryKey;
    // A text refused at a key press isn't put back, as it may be unfinished, such as "-" on the
    // way to "-5". The old text returns when editing ends.
    if (countsAtOnce)
        field.ValueChanged.Add(
            [row = row.state, write, after](const std::string &text) { TakeTyped(*row, text, write, after, false); });
    // The handler may share ownership of the state, unlike the read function, because the widget
    // holds the handler and the state refers to the widget only by a Ref.
    field.EditEnded.Add(
        [row = row.state, write, after](const std::string &text) { TakeTyped(*row, text, write, after, true); });
    if (hasSteps) {
        // Adds the step to the current value, counting text that isn't a number as 0: with a step
        // of 5, "7" becomes "12" or "2". Nothing follows if there is no value or the write
        // function refuses the new one. The row is refreshed before "after", which may destroy the
        // page.
        const auto step = [row = row.state, read, write, after](int way) {
            UnlessMissing([&] {
                const std::optional<std::string> now = read ? read() : row->shown;
                if (!now || !write(ToText(TryParse<int32_t>(*now).value_or(0) + way)))
                    return;
                row->Refresh();
                after();
            });
        };
        SceneObject &less = row.AddBeside("ui/desktop/controls/Button", "-");
        // Taking over the field's index puts the button in front of the field, while "+" is added
        // at the end of the line.
        less.GetTransform()->SetSiblingIndex(field.GetTransform()->SiblingIndex());
        for (const auto &[button, way] : {std::pair(&less, -options.step),
                                          std::pair(&row.AddBeside("ui/desktop/controls/Button", "+"), options.step)}) {
            button->GetComponentInChildren<Label>(true)->SetText(button->Name());
            button->GetComponent<LayoutElement>()->SetLength(RectTransform::Axis::Horizontal, {36, 36, 0});
            button->GetComponent<Button>()->Clicked.Add([step, way = way] { step(way); });
        }
    }
    return row.Finish();
}

// --- Switches, choices, sliders, buttons, lists ---

DebugRow DebugFormBase::AddSwitch(std::string_view caption, std::function<std::optional<bool>()> read,
                                  std::function<void(bool)> write, const DebugRowOptions &options) const {
    DebugRowMaker row(options, root, rows);
    SceneObject *control = row.Make("ui/desktop/controls/CheckBox");
    if (!control)
        return {};
    Toggle &toggle = *control->GetComponentInChildren<Toggle>(true);
    if (Label *label = toggle.GetComponentInChildren<Label>(true))
        label->SetText(caption);
    // Make was given no caption, as the check box has its own label, and has named the object
    // after the template. A nameless switch is named after its caption instead.
    if (options.name.empty())
        control->SetName(std::string(caption));
    row.state->isFixed = !write;
    // This calls "read" without a test, so a switch needs a read function. A missing value is
    // shown as off, and the row is disabled.
    row.state->read = [read = std::move(read), &toggle] {
        const std::optional<bool> isOn = read();
        toggle.SetOnWithoutNotify(isOn.value_or(false));
        return isOn.has_value();
    };
    if (write)
        toggle.ValueChanged.Add([write = std::move(write), after = row.After(*this)](bool isOn) {
            // The follow-up action runs only if the writing has come to its end.
            if (UnlessMissing([&] { write(isOn); }))
                after();
        });
    return row.Finish();
}

DebugRow DebugFormBase::AddChoice(std::string_view caption, Choices choices, std::function<std::optional<int>()> read,
                                  std::function<void(int)> write, const DebugRowOptions &options) const {
    // A choice that can't be changed becomes a fixed text field, which shows the chosen text.
    if (!write)
        return AddField(
            caption, FieldKind::Text,
            [choices, read]() -> std::optional<std::string> {
                const std::vector<std::string> texts = choices();
                const std::optional<int> chosen = read();
                // The conversion to size_t covers both ends of the range: -1 turns into a huge
                // number, so it counts as no value, just like an index past the last text.
                return chosen && size_t(*chosen) < texts.size() ? std::optional(texts[size_t(*chosen)]) : std::nullopt;
            },
            {}, options);
    DebugRowMaker row(options, root, rows);
    SceneObject *control = row.Make("ui/desktop/controls/ComboBox", caption);
    if (!control)
        return {};
    ComboBox &box = *control->GetComponentInChildren<ComboBox>(true);
    row.state->read = [choices = std::move(choices), read = std::move(read), &box, state = row.state.get()] {
        const std::vector<std::string> texts = choices();
        const auto &known = box.DataSource()->Items();
        const std::string before = box.Text();
        // The texts are replaced only if they differ. The selection is then looked up by its text,
        // since the same choice may have another index in the new list.
        if (!std::ranges::equal(texts, known, {}, {}, [](const auto &item) { return item->name; })) {
            box.SetTexts(texts);
            box.SetSelectedIndexWithoutNotify(box.FindItem(before));
        }
        // If "read" is empty, the tester's choice stays, or the first text if there is no choice yet.
        const std::optional<int> chosen = read ? read() : std::max(box.SelectedIndex(), 0);
        // An index past the end selects nothing, yet the row still counts as having a value and
        // stays usable.
        box.SetSelectedIndexWithoutNotify(chosen && *chosen < int(texts.size()) ? *chosen : -1);
        state->shown = box.Text();
        return chosen.has_value();
    };
    // The box also reports a choice that isn't new, so the old and the new text are compared.
    box.OnSelect.Add([write = std::move(write), after = row.After(*this), state = row.state](int chosen, const auto &) {
        // Stores the new text and takes out the old one in one step, so a repeated report of the
        // same choice finds two equal texts and writes nothing.
        const std::string before = std::exchange(state->shown, DebugRow(state).Text());
        if (chosen >= 0 && before != state->shown && UnlessMissing([&] { write(chosen); }))
            after();
    });
    return row.Finish();
}

DebugRow DebugFormBase::AddSlider(std::string_view caption, std::function<std::optional<int32_t>()> read,
                                  std::function<void(int32_t)> write, const DebugRowOptions &options) const {
    DebugRowMaker row(options, root, rows);
    SceneObject *control = row.Make("ui/desktop/controls/Slider", caption);
    if (!control)
        return {};
    DesktopSlider &slider = *control->GetComponentInChildren<DesktopSlider>(true);
    slider.SetFullRange(true);
    // The limits are cut to one billion on either side, which fits into int32_t. Wider options
    // would overflow in the conversion.
    slider.SetLimits(int32_t(std::max(options.from, -1e9)), int32_t(std::min(options.to, 1e9)));
    // Only a caption that is computed needs the label again, to renew its text at each reading and
    // each move of the slider.
    Label *const title = options.caption ? row.state->line->GetComponentInChildren<Label>(true) : nullptr;
    const auto showTitle = [caption = options.caption, title] {
        if (title)
            title->SetText(caption());
    };
    row.state->read = [read = std::move(read), &slider, showTitle] {
        const std::optional<int32_t> number = read();
        slider.SetValueWithoutNotify(float(number.value_or(0)));
        showTitle();
        return number.has_value();
    };
    if (!write) {
        row.state->isFixed = true;
        return row.Finish();
    }
    const auto after = row.After(*this);
    slider.ValueChanged.Add([write = std::move(write), showTitle, after](float number) {
        // Rounds down rather than towards zero: 3.7 gives 3, and -0.5 gives -1, where a plain
        // conversion would give 0.
        if (!UnlessMissing([&] { write(int32_t(std::floor(number))); }))
            return;
        // The title is renewed before "after" runs, since that may destroy the label.
        showTitle();
        after();
    });
    return row.Finish();
}

DebugRow DebugFormBase::AddButton(std::string_view caption, std::function<void()> press,
                                  const DebugRowOptions &options) const {
    DebugRowMaker row(options, root, rows);
    SceneObject *control = row.Make("debug/form/Button");
    if (!control)
        return {};
    if (Label *label = control->GetComponentInChildren<Label>(true))
        label->SetText(caption);
    if (options.name.empty())
        control->SetName(std::string(caption));
    // The follow-up action is skipped if the press doesn't get to its end, so a failed press
    // doesn't close or rebuild the page.
    control->GetComponent<Button>()->Clicked.Add([press = std::move(press), after = row.After(*this)] {
        if (UnlessMissing(press))
            after();
    });
    // A computed caption is renewed at each reading. The result is true in any case, so the
    // caption never disables the button.
    if (options.caption)
        row.state->read = [read = options.caption, state = row.state.get()] {
            state->Show(read());
            return true;
        };
    return row.Finish();
}

DebugRow DebugFormBase::AddList(Choices lines, std::function<void(int)> select, const DebugRowOptions &options) const {
    DebugRowMaker row(options, root, rows);
    SceneObject *control = row.Make("ui/desktop/lists/Texts");
    if (!control)
        return {};
    const float height = options.height > 0 ? options.height : 240;
    control->GetComponent<LayoutElement>()->SetLength(RectTransform::Axis::Vertical, {height, height, -1});
    ListViewString &list = *control->GetComponent<ListViewString>();
    row.state->read = [lines = std::move(lines), &list] {
        // The lines are replaced at each reading, and an empty list still counts as a value, so
        // the row stays usable.
        list.DataSource()->Replace(lines());
        return true;
    };
    if (select)
        list.Selected.Add([select = std::move(select), after = row.After(*this)](int line) {
            if (UnlessMissing([&] { select(line); }))
                after();
        });
    return row.Finish();
}

// --- Groups and parts ---

DebugFormBase DebugFormBase::AddGroup(GroupKind kind, std::string_view title) const {
    if (!root || !rows)
        return {};
    // The index is the number of the GroupKind, so the two orders have to match.
    static constexpr std::string_view templates[] = {"debug/form/Box", "ui/desktop/layout/Foldout",
                                                     "ui/desktop/layout/Row", "debug/form/Flow"};
    SceneObject &group = AddPiece(*root, templates[size_t(kind)], title.empty() ? "Row" : title);
    // These kinds have no label; their title serves only as the object's name.
    if (kind == GroupKind::Row || kind == GroupKind::Flow)
        return {group, *rows};
    group.GetComponentInChildren<Label>(true)->SetText(title);
    if (kind == GroupKind::Box)
        return {group, *rows};
    // Rows go into the content of the foldout, so that they fold away with it.
    return {*group.GetComponent<Foldout>()->Content(), *rows};
}

// Adds an object that holds rows. If the parent has a DebugColumns, the object gets one, too, so that its rows are
// spread over the parent's columns.
static SceneObject &AddPlace(const SceneObject &parent, std::string_view name) {
    if (!parent.GetComponent<DebugColumns>())
        return AddPiece(parent, "ui/desktop/layout/Column", name);
    // The new object is a direct child of one with a DebugColumns, which is how
    // DebugColumns::Outer recognizes a nested one.
    SceneObject &place = *SceneObject::New<RectTransform>(name, parent.GetTransform());
    place.AddComponent<DebugColumns>();
    return place;
}

// Makes a piece of the page that can be rebuilt alone. The build function is kept and runs again
// at each rebuild, so what it captures has to stay valid as long as the part.
DebugPart DebugFormBase::AddPart(std::string_view name, std::function<void(const DebugFormBase &)> build) const {
    if (!root || !rows)
        return {};
    const auto state = std::make_shared<DebugPart::State>();
    state->place = &AddPlace(*root, name);
    state->build = [build = std::move(build), tool = rows->tool](SceneObject &place) {
        // The rows get an object of their own within the place. Rebuild destroys it along with its
        // rows, steps and end actions, while the place remains.
        SceneObject &part = AddPlace(place, "Rows");
        auto *partRows = part.AddComponent<DebugFormRows>();
        // The copy lets Rebuild and Close work from within the part. The mark has to be set before
        // "build" runs, since the rows look for the tool's own object through OfTool.
        partRows->tool = tool;
        partRows->tool.isPart = true;
        build(DebugFormBase(part, *partRows));
    };
    const DebugPart part(state);
    rows->AddPart(part);
    // Runs the build function for the first time, so the part has its rows when this returns.
    part.Rebuild();
    return part;
}

// --- Dialogs over the menu ---

void DebugFormBase::ShowModal(std::string_view title, std::string_view message) const {
    if (root)
        ModalAlert::Show(*root, title, message);
}

void DebugFormBase::ShowModal(std::string_view title, const std::function<void(const DebugForm &)> &build) const {
    if (!root || !rows)
        return;
    SceneObject &content = *ModalAlert::Show(*root, title, {}).Content()->Host();
    // The dialog has its own list of rows, but a copy of the tool's settings: Close in its form
    // runs the tool's action, while HideModal hides the dialog.
    auto *contentRows = content.AddComponent<DebugFormRows>();
    contentRows->tool = rows->tool;
    build(DebugForm(DebugFormBase(content, *contentRows), {}));
}

void DebugFormBase::ShowModalScrollableTextPopup(std::string_view title, std::string_view text) const {
    // The text is copied because the reader runs again at later refreshes, when the caller's
    // string may be gone.
    ShowModal(title, [text = std::string(text)](const DebugForm &content) {
        content.Field("", [text] { return text; }, {.name = "Text", .height = 480});
    });
}

void DebugFormBase::HideModal() { ModalAlert::Hide(); }

// --- Names of enumeration members ---

namespace Detail {

// An enumeration without a description is shown by its number instead of a name.
std::string NameOrNumber(const std::type_info &enumeration, int32_t number) {
    const EnumType *type = EnumType::Find(enumeration);
    return type ? type->NameOf(number) : ToText(number);
}

std::vector<std::string> NamesOfEnumeration(const std::type_info &enumeration) {
    std::vector<std::string> names;
    for (const EnumType::Item &item : EnumType::Of(enumeration).Items())
        names.push_back(item.name);
    return names;
}

// Turns a number into its place in the list of names, as a ComboBox needs it. With the numbers 0,
// 10 and 20, 20 is at place 2, and 15 gives -1.
int PlaceOfNumber(const std::type_info &enumeration, int32_t number) {
    const auto &items = EnumType::Of(enumeration).Items();
    const auto place = std::ranges::find(items, number, &EnumType::Item::number);
    return place == items.end() ? -1 : int(place - items.begin());
}

// The reverse of PlaceOfNumber. The place has to come from the list, so -1 mustn't be passed.
int32_t NumberAtPlace(const std::type_info &enumeration, int place) {
    return EnumType::Of(enumeration).Items().at(size_t(place)).number;
}

std::vector<const IModelManager *> ModelManagers() {
    std::vector<const IModelManager *> managers;
    // The argument only tells the lambda which type to resolve and is never read, so null pointers
    // do. A manager that isn't registered is left out, so the list may be shorter than the calls
    // below, and a place in it doesn't identify a manager.
    const auto add = [&managers]<typename Manager>(Manager *) {
        if (const Manager *manager = Services::Container().ResolveOpt<Manager>())
            managers.push_back(manager);
    };
    add(static_cast<IGemModelManager *>(nullptr));
    add(static_cast<IQuestModelManager *>(nullptr));
    add(static_cast<IPVPModelManager *>(nullptr));
    add(static_cast<ITimeboxModelManager *>(nullptr));
    add(static_cast<IAchievementModelManager *>(nullptr));
    return managers;
}

}

}
