#pragma once

#include "Game/Player/User.h"

#include "Engine/Services/EventService.h"
#include "Engine/Utilities/ModelManager.h"
#include "Foundation/Format.h"
#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Scene/SceneObject.h"

#include <algorithm>
#include <concepts>
#include <functional>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// The form that all tools for testers are built with; see content/debug/README.md. A row only says how to read and
// write its value. If a service or event is missing, the row is blank and does nothing. Calls on a destroyed page are
// ignored.
namespace Tarrowby {

// What the form does after an edit or a press of a button.
enum class AfterEdit : uint8_t {
    Nothing,
    // All rows of the tool are read again.
    Refresh,
    // The tool's rows are made anew, as there may be other ones now.
    Rebuild,
    // The whole debug menu closes.
    Close
};

// Whether a typed text is written at the end of the edit, or at every key.
enum class EditCounts : uint8_t { WhenLeft, AtEveryKey };

// When a row reads its value again by itself.
enum class ReadAgain : uint8_t { Never, EverySecond, EveryFrame };

// A colour, its name such as "red", or a function that returns a colour and is called whenever the row is read.
struct DebugColor {
    DebugColor() = default;
    DebugColor(const Color &color) : read([color] { return color; }) {}
    DebugColor(std::string_view name) : DebugColor(Color::TryParse(name).value()) {}
    DebugColor(const char *name) : DebugColor(std::string_view(name)) {}
    template <std::invocable F>
    DebugColor(F function) : read([function = std::move(function)] { return DebugColor(function()).read(); }) {}

    // If empty, the text keeps its own colour.
    std::function<Color()> read;
};

// A sprite or a texture. Both are null while the picture is still loading.
struct DebugPicture {
    DebugPicture() = default;
    template <std::convertible_to<Ref<Sprite>> T>
    DebugPicture(const T &sprite) : sprite(sprite) {}
    template <std::convertible_to<Ref<Texture>> T>
    DebugPicture(const T &texture) : texture(texture) {}

    Ref<Sprite> sprite;
    Ref<Texture> texture;
};

struct DebugRowOptions {
    // The name of the row's control. If the tool's layout has an object of this name, the row uses that object.
    std::string name = {};
    // The smallest and the largest number. Others are refused, and the old number comes back. For a slider, its two
    // ends.
    double from = std::numeric_limits<double>::lowest();
    double to = std::numeric_limits<double>::max();
    // Whether the row can be used. Called whenever the row is read.
    std::function<bool()> usable = {};
    ReadAgain reads = ReadAgain::Never;
    AfterEdit then = AfterEdit::Nothing;
    // The names of the rows to read again, and of the parts to rebuild, after an edit. This happens before the action
    // in "then".
    std::vector<std::string> refreshes = {};
    EditCounts counts = EditCounts::WhenLeft;
    // The most characters that can be typed; 0 for no limit.
    int limit = 0;
    // How much the buttons "-" and "+" change a number; 0 for no buttons.
    int step = 0;
    // If false, nothing can be typed, and only the buttons change the number.
    bool typed = true;
    // The height of a picture, or of a text or list with several lines, in pixels.
    float height = 0;
    // The colour of the row's text.
    DebugColor color = {};
    // Shown in an empty field.
    std::string hint = {};
    // Returns the caption of a button or a slider, in place of a fixed one. Called at each refresh of the row.
    std::function<std::string()> caption = {};
};

class DebugFormRows;
template <typename Subject>
class DebugFormOf;
using DebugForm = DebugFormOf<void>;

// A handle to a row, to read or change the row later. It may be copied, and does nothing once the page is destroyed.
class DebugRow {
public:
    struct State;

    DebugRow() = default;
    explicit DebugRow(std::shared_ptr<State> state) : state(std::move(state)) {}

    explicit operator bool() const { return Object() != nullptr; }
    // Returns the text that the row shows, or that the tester has typed.
    std::string Text() const;
    // 0 if the text is no number.
    int32_t Number() const;
    bool IsOn() const;
    // The index of the selected item of a choice or a list; -1 for none.
    int Chosen() const;
    // Shows this text until the row is read again, without calling the row's writer.
    void Show(std::string_view text) const;
    void Show(const DebugPicture &picture) const;
    void SetUsable(bool is) const;
    void SetShown(bool is) const;
    void Refresh() const;
    // The row's control; null once the page is destroyed.
    SceneObject *Object() const;

private:
    std::shared_ptr<State> state;
};

// A part of a page that can be rebuilt alone, such as the results of a search.
class DebugPart {
public:
    struct State;

    DebugPart() = default;
    explicit DebugPart(std::shared_ptr<State> state) : state(std::move(state)) {}

    std::string_view Name() const;
    void Rebuild() const;

private:
    std::shared_ptr<State> state;
};

// The base of all forms: the functions that need no model. It may be copied, and does nothing once the page is
// destroyed.
class DebugFormBase {
public:
    // A form without a page, whose rows do nothing.
    DebugFormBase() = default;
    // Returns a form that adds its rows below this object.
    static DebugForm On(SceneObject &root);

    // The object that holds the rows. Listeners with it as their target are removed together with the page:
    //     hearts->AddListener({page.Root(), [row](Observable &) { row.Refresh(); }});
    SceneObject *Root() const { return root.Get(); }

    // Reads all rows of the tool again, or only those with these names.
    void Refresh() const;
    void Refresh(const std::vector<std::string> &names) const;
    // Rebuilds the whole tool.
    void Rebuild() const;
    // Closes the whole debug menu, not only this page.
    void Close() const;

    // Runs an action in every frame, or once a second, until the page is closed.
    void RunEveryUpdateUntilClosed(Action action) const;
    void RunEverySecondUntilClosed(Action action) const;
    template <typename Event, typename Handler>
    void On(const Handler &handler) const {
        const Norvex::ServiceRef<Norvex::EventService> events;
        if (!events || !root)
            return;
        AtEnd([added = events->AddEventHandler<Event>(handler)] {
            if (const Norvex::ServiceRef<Norvex::EventService> last; last)
                last->RemoveEventHandler<Event>(added);
        });
    }
    // Runs the action when the page is closed or rebuilt.
    void AtEnd(Action action) const;

    // --- Dialogs over the whole menu ---

    void ShowModal(std::string_view title, std::string_view message) const;
    // Shows a dialog with rows of its own, which "build" adds.
    void ShowModal(std::string_view title, const std::function<void(const DebugForm &content)> &build) const;
    // Shows a long text, which can be scrolled and copied.
    void ShowModalScrollableTextPopup(std::string_view title, std::string_view text) const;
    static void HideModal();

protected:
    friend class AbstractDebugMenuWidget;

    using TextReader = std::function<std::optional<std::string>()>;
    // Returns false if the text is refused.
    using TextWriter = std::function<bool(const std::string &text)>;
    using Choices = std::function<std::vector<std::string>()>;
    enum class FieldKind : uint8_t { Text, Lines, Integer, Decimal };
    enum class GroupKind : uint8_t { Box, Foldout, Row, Flow };

    DebugFormBase(SceneObject &root, DebugFormRows &rows);

    DebugRow AddText(TextReader read, const DebugRowOptions &options) const;
    DebugRow AddTitle(std::string_view text, const DebugRowOptions &options) const;
    DebugRow AddPicture(std::function<std::optional<DebugPicture>()> read, const DebugRowOptions &options) const;
    DebugRow AddField(std::string_view caption, FieldKind kind, TextReader read, TextWriter write,
                      const DebugRowOptions &options) const;
    DebugRow AddSwitch(std::string_view caption, std::function<std::optional<bool>()> read,
                       std::function<void(bool)> write, const DebugRowOptions &options) const;
    // The value is the index of the selected choice; -1 for none.
    DebugRow AddChoice(std::string_view caption, Choices choices, std::function<std::optional<int>()> read,
                       std::function<void(int)> write, const DebugRowOptions &options) const;
    DebugRow AddSlider(std::string_view caption, std::function<std::optional<int32_t>()> read,
                       std::function<void(int32_t)> write, const DebugRowOptions &options) const;
    DebugRow AddButton(std::string_view caption, std::function<void()> press, const DebugRowOptions &options) const;
    DebugRow AddList(Choices lines, std::function<void(int)> select, const DebugRowOptions &options) const;
    DebugFormBase AddGroup(GroupKind kind, std::string_view title) const;
    DebugPart AddPart(std::string_view name, std::function<void(const DebugFormBase &)> build) const;

    Ref<SceneObject> root;
    Ref<DebugFormRows> rows;
};

namespace Detail {

// Calls a row's functions, such as its reader, with the form's model. If T is void, the form has no model.
template <typename T>
struct DebugSubject {
    std::function<T *()> find;

    template <typename F, typename... Values>
    static constexpr bool takesModel = std::is_invocable_v<const F &, T &, Values...>;

    // Hands `use` a callable that runs `function`, with the model if it takes one. Does nothing while there is no
    // model.
    template <typename F, typename Use, typename... Values>
    void Call(const F &function, const Use &use, const Values &...values) const {
        T *model = find();
        if (!model)
            return;
        if constexpr (takesModel<F, Values...>)
            use([&]() -> decltype(auto) { return std::invoke(function, *model, values...); });
        else
            use([&]() -> decltype(auto) { return std::invoke(function, values...); });
    }
};
template <>
struct DebugSubject<void> {
    std::function<void *()> find;

    template <typename F, typename Use, typename... Values>
    void Call(const F &function, const Use &use, const Values &...values) const {
        use([&]() -> decltype(auto) { return std::invoke(function, values...); });
    }
};

template <typename T>
struct DebugValue {
    using Type = T;
};
template <typename T>
struct DebugValue<std::optional<T>> {
    using Type = T;
};
template <>
struct DebugValue<std::string_view> {
    using Type = std::string;
};
template <>
struct DebugValue<const char *> {
    using Type = std::string;
};
template <typename Subject, typename F>
struct DebugAnswer {};
template <typename Subject, typename F>
    requires(!std::is_void_v<Subject> && std::is_invocable_v<const F &, std::add_lvalue_reference_t<Subject>>)
struct DebugAnswer<Subject, F> {
    using Type = typename DebugValue<std::decay_t<std::invoke_result_t<const F &, Subject &>>>::Type;
};
template <typename Subject, std::invocable F>
struct DebugAnswer<Subject, F> {
    using Type = typename DebugValue<std::decay_t<std::invoke_result_t<const F &>>>::Type;
};

template <typename F, typename Subject>
concept DebugReaderOfEnum =
    requires { typename DebugAnswer<Subject, F>::Type; } && std::is_enum_v<typename DebugAnswer<Subject, F>::Type>;

// The name of an enumeration's member, or its number if it has no name.
std::string NameOrNumber(const std::type_info &enumeration, int32_t number);
std::vector<std::string> NamesOfEnumeration(const std::type_info &enumeration);
int PlaceOfNumber(const std::type_info &enumeration, int32_t number);
int32_t NumberAtPlace(const std::type_info &enumeration, int place);

template <typename T>
std::string DebugTextOf(const T &value, std::string_view format = "{0}") {
    if constexpr (std::is_enum_v<T>)
        return Format(format, NameOrNumber(typeid(T), int32_t(value)));
    else
        return Format(format, value);
}

// The model managers that exist now, such as those of quests and achievements.
std::vector<const Norvex::IModelManager *> ModelManagers();

}

// Finds a model of an event, a component of the user or a service by its class. Returns null, without an error, if
// there is none.
template <typename T>
T *FindFeature() {
    if constexpr (std::derived_from<T, IUserComponent>) {
        const User *user = Norvex::Services::Container().ResolveOpt<User>();
        return user ? user->GetComponent<T>() : nullptr;
    } else {
        if constexpr (std::is_polymorphic_v<T>)
            for (const Norvex::IModelManager *manager : Detail::ModelManagers())
                if (T *model = manager->GetFirst<T>())
                    return model;
        return Norvex::Services::Container().ResolveOpt<T>();
    }
}

// The first running event of the class, or null.
template <typename T>
T *FindRunning() {
    for (const Norvex::IModelManager *manager : Detail::ModelManagers())
        for (T *model : manager->GetByType<T>())
            if (model->IsActive())
                return model;
    return nullptr;
}

// Rows that read and write a model. The functions of a row may be members of the model, take the model as their first
// argument, or take no model:
//
//     race.Number("Wins", &Race::Wins, &Race::SetWins, {.from = 0});
//     race.Button("Win", [](Race &running) { running.SetWins(running.Wins() + 1); }, {.then = AfterEdit::Refresh});
//
// A reader may return an optional; nullopt leaves the row blank. A writer may return a bool; false refuses the value,
// and the old one comes back. A row without a writer, or with nullptr in its place, can only be read.
template <typename Subject>
class DebugFormOf : public DebugFormBase {
public:
    using Finder = std::function<Subject *()>;
    using Options = DebugRowOptions;

    DebugFormOf() = default;
    DebugFormOf(const DebugFormBase &place, Finder find) : DebugFormBase(place), subject{std::move(find)} {}

    // Looks up the model; null once the event has ended.
    Subject *Get() const { return subject.find ? subject.find() : nullptr; }

    // --- Rows ---

    DebugRow Text(std::string_view text, const Options &options = {}) const {
        const DebugRow row = AddText({}, options);
        row.Show(text);
        return row;
    }
    // Shows the format with the value in place of {0}.
    template <typename Read>
        requires(!std::convertible_to<Read, Options>)
    DebugRow Text(std::string format, Read read, const Options &options = {}) const {
        return AddText(TextFrom(std::move(read), std::move(format)), options);
    }
    template <typename Read>
        requires(!std::convertible_to<Read, std::string>)
    DebugRow Text(Read read, const Options &options = {}) const {
        return AddText(TextFrom(std::move(read), "{0}"), options);
    }

    // In bold.
    DebugRow Title(std::string_view text, const Options &options = {}) const { return AddTitle(text, options); }

    // A sprite or a texture, 128 pixels high unless the options set a height. To show a picture that is loaded later,
    // call Show on the returned row.
    template <typename Read>
        requires(!std::convertible_to<Read, Options>)
    DebugRow Picture(Read read, const Options &options = {}) const {
        return AddPicture(ValueFrom<DebugPicture>(std::move(read)), options);
    }
    DebugRow Picture(const Options &options = {}) const { return AddPicture({}, options); }

    DebugRow Button(std::string_view caption, const Options &options = {}) const {
        return AddButton(caption, [] {}, options);
    }
    template <typename Press>
        requires(!std::convertible_to<Press, Options>)
    DebugRow Button(std::string_view caption, Press press, const Options &options = {}) const {
        return AddButton(
            caption, [subject = subject, press = std::move(press)] { subject.Call(press, [](auto call) { call(); }); },
            options);
    }

    template <typename Read>
    DebugRow Switch(std::string_view caption, Read read, const Options &options = {}) const {
        return AddSwitch(caption, ValueFrom<bool>(std::move(read)), {}, options);
    }
    template <typename Read, typename Write>
        requires(!std::convertible_to<Write, Options>)
    DebugRow Switch(std::string_view caption, Read read, Write write, const Options &options = {}) const {
        return AddSwitch(caption, ValueFrom<bool>(std::move(read)), ValueTo<bool>(std::move(write)), options);
    }

    // A number field. If the reader returns an integer, the field takes only integers.
    template <typename Read>
    DebugRow Number(std::string_view caption, Read read, const Options &options = {}) const {
        return AddField(caption, KindOf<Answer<Read>>(), TextFrom(std::move(read), "{0}"), {}, options);
    }
    template <typename Read, typename Write>
        requires(!std::convertible_to<Write, Options>)
    DebugRow Number(std::string_view caption, Read read, Write write, const Options &options = {}) const {
        using Value = Answer<Read>;
        static_assert(std::is_arithmetic_v<Value>, "The reader of a number gives none");
        return AddField(
            caption, KindOf<Value>(), TextFrom(std::move(read), "{0}"),
            [subject = subject, write = std::move(write), from = options.from,
             to = options.to](const std::string &text) {
                const std::optional<Value> number = TryParse<Value>(text);
                return number && double(*number) >= from && double(*number) <= to && Take(subject, write, *number);
            },
            options);
    }
    // A number field that isn't bound to a model. Other code reads it, such as the function of a button.
    DebugRow Number(std::string_view caption, int32_t value, const Options &options = {}) const {
        const DebugRow row = AddField(
            caption, FieldKind::Integer, {},
            [](const std::string &text) { return TryParse<int32_t>(text).has_value(); }, options);
        row.Show(ToText(value));
        return row;
    }

    // A text field of one line, or of several lines if the options set a height.
    template <typename Read>
        requires(std::is_invocable_v<const Read &> || !std::convertible_to<Read, std::string>)
    DebugRow Field(std::string_view caption, Read read, const Options &options = {}) const {
        return AddField(caption, KindOf(options), TextFrom(std::move(read), "{0}"), {}, options);
    }
    template <typename Read, typename Write>
        requires(!std::convertible_to<Write, Options>)
    DebugRow Field(std::string_view caption, Read read, Write write, const Options &options = {}) const {
        return AddField(
            caption, KindOf(options), TextFrom(std::move(read), "{0}"),
            [subject = subject, write = std::move(write)](const std::string &text) {
                return Take(subject, write, text);
            },
            options);
    }
    // A text field that isn't bound to a model. Other code reads it, such as the function of a button.
    DebugRow Field(std::string_view caption, const Options &options = {}) const {
        return AddField(caption, KindOf(options), {}, [](const std::string &) { return true; }, options);
    }

    // A slider for whole numbers between the options' "from" and "to".
    template <typename Read, typename Write>
    DebugRow Slider(std::string_view caption, Read read, Write write, const Options &options = {}) const {
        return AddSlider(caption, ValueFrom<int32_t>(std::move(read)), ValueTo<int32_t>(std::move(write)), options);
    }

    // A choice of one out of several texts. The choices are a list, or a function that is called whenever the row is
    // read. The value is the chosen text, or its index if the reader returns a whole number.
    template <typename List, typename Read, typename Write>
        requires(!std::convertible_to<Write, Options>)
    DebugRow Choice(std::string_view caption, List choices, Read read, Write write, const Options &options = {}) const {
        const Choices list = ChoicesFrom(std::move(choices));
        if constexpr (std::integral<Answer<Read>>) {
            return AddChoice(caption, list, ValueFrom<int>(std::move(read)), ValueTo<int>(std::move(write)), options);
        } else {
            return AddChoice(
                caption, list,
                [list, value = TextFrom(std::move(read), "{0}")]() -> std::optional<int> {
                    const std::optional<std::string> text = value();
                    return text ? std::optional(PlaceIn(list(), *text)) : std::nullopt;
                },
                ChosenTo<std::string>(std::move(write), [list](int chosen) { return list().at(size_t(chosen)); }),
                options);
        }
    }
    // A choice of one member of an enumeration.
    template <Detail::DebugReaderOfEnum<Subject> Read, typename Write>
    DebugRow Choice(std::string_view caption, Read read, Write write, const Options &options = {}) const {
        using Value = Answer<Read>;
        return AddChoice(
            caption, [] { return Detail::NamesOfEnumeration(typeid(Value)); },
            [read = ValueFrom<Value>(std::move(read))]() -> std::optional<int> {
                const std::optional<Value> value = read();
                return value ? std::optional(Detail::PlaceOfNumber(typeid(Value), int32_t(*value))) : std::nullopt;
            },
            ChosenTo<Value>(std::move(write),
                            [](int chosen) { return Value(Detail::NumberAtPlace(typeid(Value), chosen)); }),
            options);
    }
    // A choice that isn't bound to a model. Other code reads it, such as the function of a button. At first, the first
    // text is chosen.
    template <typename List>
    DebugRow Choice(std::string_view caption, List choices, const Options &options = {}) const {
        return AddChoice(caption, ChoicesFrom(std::move(choices)), {}, [](int) {}, options);
    }

    // A scrolling list of lines. A click on a line calls "select" with its index.
    template <typename List>
    DebugRow Lines(List lines, const std::function<void(int)> &select = {}, const Options &options = {}) const {
        return AddList(ChoicesFrom(std::move(lines)), select, options);
    }

    // --- Groups of rows ---

    // Adds a box with a title, whose rows stand below each other.
    DebugFormOf AddChildBox(std::string_view title) const { return {AddGroup(GroupKind::Box, title), subject.find}; }
    // Adds a box that can be folded, and is folded at first.
    DebugFormOf Foldout(std::string_view title) const { return {AddGroup(GroupKind::Foldout, title), subject.find}; }
    // Adds a group whose rows stand side by side.
    DebugFormOf Row() const { return {AddGroup(GroupKind::Row, {}), subject.find}; }
    // Adds a group whose rows stand side by side on as many lines as they need, such as a button for each result.
    DebugFormOf Flow() const { return {AddGroup(GroupKind::Flow, {}), subject.find}; }
    // Adds rows that can be rebuilt alone: by Rebuild on the returned part, or after each edit of a row that lists the
    // part's name in its Options::refreshes.
    template <std::invocable<const DebugFormOf &> Build>
    DebugPart Part(Build build, std::string_view name = "Part") const {
        return AddPart(name, [subject = subject, build = std::move(build)](const DebugFormBase &part) {
            build(DebugFormOf(part, subject.find));
        });
    }

    // --- Rows of another model ---

    // Returns a form for the first T that exists, be it an event's model, a component of the user or a service. If
    // there is none, shows the missingText instead of the form's rows. Without a missingText, the rows are shown, but
    // do nothing.
    template <typename T>
    DebugFormOf<T> First(std::string_view missingText = {}) const {
        return Of<T>(&FindFeature<T>, missingText);
    }
    template <typename T>
    DebugFormOf<T> Of(std::function<T *()> find, std::string_view missingText = {}) const {
        if (missingText.empty() || find())
            return {*this, std::move(find)};
        Text(std::string(missingText));
        return {DebugFormBase(), std::move(find)};
    }
    // Returns a form for each model of the class, which looks the model up by its id.
    template <typename T>
    std::vector<DebugFormOf<T>> All() const {
        std::vector<DebugFormOf<T>> forms;
        for (const Norvex::IModelManager *manager : Detail::ModelManagers())
            for (const auto &[id, model] : manager->Models())
                if (dynamic_cast<T *>(model.get()))
                    forms.push_back({*this, [id = id] { return FindById<T>(id); }});
        return forms;
    }

private:
    template <typename Read>
    using Answer = typename Detail::DebugAnswer<Subject, Read>::Type;

    template <typename T>
    static T *FindById(const std::string &id) {
        for (const Norvex::IModelManager *manager : Detail::ModelManagers())
            if (T *model = dynamic_cast<T *>(manager->GetById(id)))
                return model;
        return nullptr;
    }
    template <typename Value>
    static constexpr FieldKind KindOf() {
        static_assert(std::is_arithmetic_v<Value>, "The reader of a number gives none");
        return std::integral<Value> ? FieldKind::Integer : FieldKind::Decimal;
    }
    static FieldKind KindOf(const Options &options) { return options.height > 0 ? FieldKind::Lines : FieldKind::Text; }
    static int PlaceIn(const std::vector<std::string> &list, const std::string &text) {
        const auto place = std::ranges::find(list, text);
        return place == list.end() ? -1 : int(place - list.begin());
    }

    template <typename Value, typename Read>
    std::function<std::optional<Value>()> ValueFrom(Read read) const {
        return [subject = subject, read = std::move(read)] {
            std::optional<Value> value;
            subject.Call(read, [&value](auto call) { value = call(); });
            return value;
        };
    }
    template <typename Read>
    TextReader TextFrom(Read read, std::string format) const {
        return [value = ValueFrom<Answer<Read>>(std::move(read)), format = std::move(format)] {
            const auto given = value();
            return given ? std::optional(Detail::DebugTextOf(*given, format)) : std::nullopt;
        };
    }
    template <typename List>
    Choices ChoicesFrom(List list) const {
        if constexpr (std::convertible_to<List, std::vector<std::string>>)
            return [list = std::vector<std::string>(std::move(list))] { return list; };
        else
            return [value = ValueFrom<std::vector<std::string>>(std::move(list))] {
                return value().value_or(std::vector<std::string>());
            };
    }
    template <typename Value, typename Write>
    std::function<void(Value)> ValueTo(Write write) const {
        if constexpr (std::is_null_pointer_v<Write>)
            return {};
        else
            return [subject = subject, write = std::move(write)](Value value) { Take(subject, write, value); };
    }
    // Returns a function that takes the index of a choice, turns it into the value with "make", and writes that value.
    template <typename Value, typename Write, typename Make>
    std::function<void(int)> ChosenTo(Write write, Make make) const {
        if constexpr (std::is_null_pointer_v<Write>)
            return {};
        else
            return [take = ValueTo<Value>(std::move(write)), make](int chosen) { take(make(chosen)); };
    }
    // Returns false if the writer refuses the value, or if there is no model.
    template <typename Write, typename Value>
    static bool Take(const Detail::DebugSubject<Subject> &subject, const Write &write, const Value &value) {
        bool isTaken = false;
        subject.Call(
            write,
            [&isTaken](auto call) {
                isTaken = true;
                if constexpr (std::same_as<decltype(call()), bool>)
                    isTaken = call();
                else
                    call();
            },
            value);
        return isTaken;
    }

    Detail::DebugSubject<Subject> subject;
};

}
