/*
 * Turns a model into text and hands it to a text component. An update passes from UpdateFromTarget
 * through BuildString to UpdateText, and subclasses replace the last two. Models are read through
 * their type descriptions, so members are found by name at run time.
 */
#include "Engine/UI/Text/TextUpdater.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Text/Label.h"

#include <deque>

namespace Norvex {

void AbstractTextUpdater::OnStart() {
    Observer::OnStart();
    // Shows the model's present state at once, rather than only after its first change.
    if (Observable *target = GetTarget())
        UpdateFromTarget(*target);
}

std::string AbstractTextUpdater::BuildString(Observable &observable) const {
    const Instance model = Instance::Of(observable);
    return model.Class().FindMethod("ToString") ? Convert<std::string>(model.Call("ToString"))
                                                : model.Class().FullName();
}

std::string AbstractTextUpdater::FormatMembers(Observable &observable, const std::string &format,
                                               const std::vector<std::string> &names) const {
    const Instance model = Instance::Of(observable);
    // These lists hold the values, since the format arguments only refer to them.
    std::deque<int64_t> integers;
    // A deque leaves its elements in place as it grows at the end. A vector could move them, and
    // the earlier arguments would then refer to freed memory.
    std::deque<float> floats;
    std::deque<double> doubles;
    std::deque<std::string> texts;
    std::vector<FormatArgument> arguments;
    for (const std::string &name : names) {
        Value value = model.Get(name);
        // The getter expects the object as the class that declares the property, which may be a
        // base class, so the address is cast first.
        if (const Property *property = value.IsNull() ? model.Class().FindProperty(name) : nullptr)
            value = property->get(model.Class().Cast(model.Address(), *property->declarer));
        // A missing member still adds an empty text below. Thus the later placeholders keep their
        // numbers: if the first of two names is missing, {1} still shows the second.
        if (value.IsNull())
            Services::GetLogger(Type::OfObject(*this))
                .Error("No field or property '{0}' found in target {1} by {2} on object '{3}'!", name,
                       model.Class().FullName(), Type::OfObject(*this).FullName(), Name());
        // Numbers are passed on as numbers, with integers widened to 64 bits; other values are
        // converted to text.
        if (value.IsInteger())
            arguments.emplace_back(integers.emplace_back(Convert<int64_t>(value)));
        else if (value.Is<float>())
            arguments.emplace_back(floats.emplace_back(value.Get<float>()));
        else if (value.Is<double>())
            arguments.emplace_back(doubles.emplace_back(value.Get<double>()));
        else
            arguments.emplace_back(texts.emplace_back(value.IsNull() ? "" : Convert<std::string>(value)));
    }
    return FormatList(format, arguments);
}

void LabelTextUpdater::UpdateText(const std::string &text) {
    if (textComponent)
        textComponent->SetText(text);
}

void AbstractTextUpdater::Describe(TypeDescription<AbstractTextUpdater> type) { type.Base<Component>(); }

void LabelTextUpdater::Describe(TypeDescription<LabelTextUpdater> type) { type.Base<TextUpdater<Label>>(); }
DESCRIBED_TYPE(LabelTextUpdater, "Norvex.UI.LabelTextUpdater")

}
