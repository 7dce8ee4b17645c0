/*
 * Keeps one stack of frames and one with the latest step of each, so that a failure can be logged
 * with its place in the operation. Push adds to both stacks, Step overwrites the top step, and Pop
 * removes one entry from each. Report only reads them, so the frames must still be popped
 * afterwards.
 */
#include "GameServices/log/ErrorContext.h"

#include "Foundation/Text.h"
#include "Foundation/Types.h"

#include <ranges>

namespace gs::log {

void ErrorContext::PushFrame(std::string text) {
    logger.Debug("push() sz={0} frame={1}", frames.size(), text);
    frames.push_back(std::move(text));
    steps.emplace_back();
}

void ErrorContext::SetStep(std::string text) {
    logger.Debug("step() step={0}", text);
    // A step set before any frame gets an entry of its own, as back() on an empty vector is
    // undefined.
    if (steps.empty())
        steps.emplace_back();
    steps.back() = std::move(text);
}

void ErrorContext::Pop() {
    logger.Debug("pop() sz={0}", frames.size());
    if (!steps.empty())
        steps.pop_back();
    if (frames.empty())
        logger.Error("pop() frames={0}", List());
    else
        frames.pop_back();
}

// Frames are listed innermost first: after pushing A and then B, ctx is "B;A".
void ErrorContext::Report(std::string_view message, const std::exception_ptr &error) {
    if (steps.empty())
        logger.Error("report() msg={0} err={1}", message, FormatError(error));
    else
        logger.Error("{0},step={1},ctx={2},err={3},info={4}", message, steps.back(),
                     Join(";", std::views::reverse(frames)), FormatError(error), GenerateAdditionalInfo());
}

std::string ErrorContext::FormatError(const std::exception_ptr &error) {
    // rethrow_exception must not be given a null pointer.
    if (!error)
        return "null";
    try {
        std::rethrow_exception(error);
    } catch (const Error &known) {
        return Format("err({0},{1},{2})", Type::OfObject(known).FullName(), known.Message(), known.StackText());
    } catch (...) {
        return Format("err({0})", Describe(error));
    }
}

std::string ErrorContext::GenerateAdditionalInfo() const {
    if (!additionalInfoClosure)
        return "n/a";
    try {
        // If the closure throws, its error becomes the info text, so the report is still written.
        return additionalInfoClosure();
    } catch (...) {
        return FormatError(std::current_exception());
    }
}

}
