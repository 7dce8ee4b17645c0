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

// The form that all tools for testers are made of. A row says how its value is read and written, and the form does the
// rest: a value whose service or event is missing is blank, its row does nothing, and whatever comes after the page has
// gone meets nobody. See content/debug/README.md.
namespace Tarrowby {

// What follows an edit or a press.
enum class AfterEdit : uint8_t {
    Nothing,
    // All rows of the tool are read again.
    Refresh,
    // The tool is built anew.
    Rebuild,
    // The menu closes.
    Close
};

// When what is typed counts.
enum class EditCounts : uint8_t { WhenLeft, AtEveryKey };

// When a row reads its value again by itself.
enum class ReadAgain : uint8_t { Never, EverySecond, EveryFrame };

// A colour or its name, such as "red", or a function that gives one and is asked whenever the row is read.
struct DebugColor {
    DebugColor() = default;
    DebugColor(const Color &color) : read([color] { return color; }) {}
    DebugColor(std::string_view name) : DebugColor(Color::TryParse(name).value()) {}
    DebugColor(const char *name) : DebugColor(std::string_view(name)) {}
    template <std::invocable F>
    DebugColor(F function) : read([function = std::move(function)] { return DebugColor(function()).read(); }) {}

    // None leaves the text its own.
    std::function<Color()> read;
};

// A sprite or a texture; none is a picture that is still to come.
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
    // Of the object that is clicked or typed into. If the tool's layout has it, the row binds that one.
    std::string name = {};
    // Numbers beyond these are refused, and the old one comes back. Of a slider, its ends.
    double from = std::numeric_limits<double>::lowest();
    double to = std::numeric_limits<double>::max();
    // Asked whenever the row is read.
    std::function<bool()> usable = {};
    ReadAgain reads = ReadAgain::Never;
    AfterEdit then = AfterEdit::Nothing;
    // Before that: the names of the rows that are read again after an edit, and of the parts that are built anew.
    std::vector<std::string> refreshes = {};
    EditCounts counts = EditCounts::WhenLeft;
    // The most characters that can be typed; 0 is any number.
    int limit = 0;
    // Buttons "-" and "+" around a number change it by this much.
    int step = 0;
    // Otherwise only those change it.
    bool typed = true;
    // Of a text or list with several lines, or a picture, in pixels.
    float height = 0;
    // Of the row's text.
    DebugColor color = {};
    // Shown in an empty field.
    std::string hint = {};
    // Of a button or a slider: in place of its caption, asked whenever the row is read.
    std::function<std::string()> caption = {};
};

class DebugFormRows;
template <typename Subject>
class DebugFormOf;
using DebugForm = DebugFormOf<void>;

// A row that is kept, to be asked or changed later. It may be copied, and does nothing once its page has gone.
class DebugRow {
public:
    struct State;

    DebugRow() = default;
    explicit DebugRow(std::shared_ptr<State> state) : state(std::move(state)) {}

    explicit operator bool() const { return Object() != nullptr; }
    // As it is shown or typed: of a field, a text, a number or a choice.
    std::string Text() const;
    // 0 where that is none.
    int32_t Number() const;
    bool IsOn() const;
    // Of a choice or a list; -1 for none.
    int Chosen() const;
    // In place of what it has read. Nothing is written.
    void Show(std::string_view text) const;
    void Show(const DebugPicture &picture) const;
    void SetUsable(bool is) const;
    void SetShown(bool is) const;
    void Refresh() const;
    // What is clicked or typed into; none once the page has gone.
    SceneObject *Object() const;

private:
    std::shared_ptr<State> state;
};

// A part of a page that is built anew by itself, such as the results of a search.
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

// Everything about a page that doesn't depend on what its rows read. It may be copied, and does nothing once the page
// has gone.
class DebugFormBase {
public:
    // Of no page: its rows are nowhere.
    DebugFormBase() = default;
    // Rows below any object.
    static DebugForm On(SceneObject &root);

    // What the rows stand below. Whatever a tool listens to has this as its target, so nothing must be unsubscribed:
    //     hearts->AddListener({page.Root(), [row](Observable &) { row.Refresh(); }});
    SceneObject *Root() const { return root.Get(); }

    // All rows of the tool are read again, or those with these names.
    void Refresh() const;
    void Refresh(const std::vector<std::string> &names) const;
    // The whole tool is built anew.
    void Rebuild() const;
    // Closes the menu.
    void Close() const;

    // As long as the page is there: in every frame, or once a second.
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
    // When the page has gone, or is built anew.
    void AtEnd(Action action) const;

    // --- Over the whole menu, until it is closed ---

    void ShowModal(std::string_view title, std::string_view message) const;
    // With rows of its own.
    void ShowModal(std::string_view title, const std::function<void(const DebugForm &content)> &build) const;
    // A long text can be scrolled and copied.
    void ShowModalScrollableTextPopup(std::string_view title, std::string_view text) const;
    static void HideModal();

protected:
    friend class AbstractDebugMenuWidget;

    using TextReader = std::function<std::optional<std::string>()>;
    // False where the text is refused.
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
    // The value is the number of a choice; -1 is none.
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

// Without a model, readers and writers are plain functions.
template <typename T>
struct DebugSubject {
    std::function<T *()> find;

    template <typename F, typename... Values>
    static constexpr bool takesModel = std::is_invocable_v<const F &, T &, Values...>;

    // The model is found anew at every call; without it nothing is called.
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

// The name of an enumeration's member, where it has one.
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

// Those that exist now, of each family.
std::vector<const Norvex::IModelManager *> ModelManagers();

}

// Finds a model of an event, a part of the player or a service by its class. None where there is none; that is no
// error.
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

// The first event of the class that runs, or none.
template <typename T>
T *FindRunning() {
    for (const Norvex::IModelManager *manager : Detail::ModelManagers())
        for (T *model : manager->GetByType<T>())
            if (model->IsActive())
                return model;
    return nullptr;
}

// Rows that read and write a model: a function of them may be a member of it, take it first, or take nothing.
//
//     race.Number("Wins", &Race::Wins, &Race::SetWins, {.from = 0});
//     race.Button("Win", [](Race &running) { running.SetWins(running.Wins() + 1); }, {.then = AfterEdit::Refresh});
//
// A reader may answer with an optional: none leaves the row blank. A writer may answer with a bool: false refuses the
// value, and the old one comes back. Without a writer, or with a nullptr for one, a row can only be read.
template <typename Subject>
class DebugFormOf : public DebugFormBase {
public:
    using Finder = std::function<Subject *()>;
    using Options = DebugRowOptions;

    DebugFormOf() = default;
    DebugFormOf(const DebugFormBase &place, Finder find) : DebugFormBase(place), subject{std::move(find)} {}

    // As it is now; none once the event has ended.
    Subject *Get() const { return subject.find ? subject.find() : nullptr; }

    // --- Rows ---

    DebugRow Text(std::string_view text, const Options &options = {}) const {
        const DebugRow row = AddText({}, options);
        row.Show(text);
        return row;
    }
    // With the value in place of {0}.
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

    // A sprite or a texture, 128 pixels high if nothing else is said. One that comes later is shown by the row that
    // this gives.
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

    // Whole or not, as the reader gives it.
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
    // For a number that a button needs: nobody reads it before.
    DebugRow Number(std::string_view caption, int32_t value, const Options &options = {}) const {
        const DebugRow row = AddField(
            caption, FieldKind::Integer, {},
            [](const std::string &text) { return TryParse<int32_t>(text).has_value(); }, options);
        row.Show(ToText(value));
        return row;
    }

    // One line of text; several with a height.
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
    // For a text that a button needs.
    DebugRow Field(std::string_view caption, const Options &options = {}) const {
        return AddField(caption, KindOf(options), {}, [](const std::string &) { return true; }, options);
    }

    // Whole numbers between two ends, which the options name.
    template <typename Read, typename Write>
    DebugRow Slider(std::string_view caption, Read read, Write write, const Options &options = {}) const {
        return AddSlider(caption, ValueFrom<int32_t>(std::move(read)), ValueTo<int32_t>(std::move(write)), options);
    }

    // One out of some texts, which may come from a function that is asked whenever the row is read. The value is the
    // text, or its number in the list if the reader gives a whole number.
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
    // Out of the members of an enumeration.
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
    // One that a button asks for. The first is chosen.
    template <typename List>
    DebugRow Choice(std::string_view caption, List choices, const Options &options = {}) const {
        return AddChoice(caption, ChoicesFrom(std::move(choices)), {}, [](int) {}, options);
    }

    // Any number of lines, which scroll. A click gives the line's number.
    template <typename List>
    DebugRow Lines(List lines, const std::function<void(int)> &select = {}, const Options &options = {}) const {
        return AddList(ChoicesFrom(std::move(lines)), select, options);
    }

    // --- Rows together ---

    // With a title, and below each other.
    DebugFormOf AddChildBox(std::string_view title) const { return {AddGroup(GroupKind::Box, title), subject.find}; }
    // The same, folded away at first.
    DebugFormOf Foldout(std::string_view title) const { return {AddGroup(GroupKind::Foldout, title), subject.find}; }
    // Side by side.
    DebugFormOf Row() const { return {AddGroup(GroupKind::Row, {}), subject.find}; }
    // The same on as many lines as they need, such as a button for each result.
    DebugFormOf Flow() const { return {AddGroup(GroupKind::Flow, {}), subject.find}; }
    // Rows that are built anew by themselves: whenever Rebuild is called on what this gives, or an edit refreshes the
    // name.
    template <std::invocable<const DebugFormOf &> Build>
    DebugPart Part(Build build, std::string_view name = "Part") const {
        return AddPart(name, [subject = subject, build = std::move(build)](const DebugFormBase &part) {
            build(DebugFormOf(part, subject.find));
        });
    }

    // --- Rows of something else ---

    // The first of its class: the model of an event, a part of the player or a service. Without it there is only the
    // text; if that is empty, the rows are there and do nothing.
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
    // All models of the class that there are, each found by its id.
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
    // Takes the number of a choice, of which the value is made.
    template <typename Value, typename Write, typename Make>
    std::function<void(int)> ChosenTo(Write write, Make make) const {
        if constexpr (std::is_null_pointer_v<Write>)
            return {};
        else
            return [take = ValueTo<Value>(std::move(write)), make](int chosen) { take(make(chosen)); };
    }
    // False where the writer refuses the value, or there is nothing to write to.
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
