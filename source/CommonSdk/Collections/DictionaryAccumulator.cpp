/*
 * Asks the registered providers for dictionaries and merges their answers into one. The Add
 * methods only register; AccumulateFuture calls the providers on the caller's thread, gathers
 * their futures in a collector, and leaves the merge to a continuation that runs
 * InternalAccumulate. Complaints of validators end up in one list, which is kept for
 * ValidationErrors() and given to the handler, while exceptions from providers and validators go
 * to the log.
 */
#include "CommonSdk/Collections/DictionaryAccumulator.h"

#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Injection/CommonInjector.h"
#include "CommonSdk/Logging/LoggerManager.h"

namespace Kelvane::CommonSdk {

namespace {

// The source location is that of this helper, so callers name the method themselves. `error` may
// be null, as for a duplicate key.
void LogAccumulatorError(std::string_view method, const std::exception_ptr &error, const std::string &text) {
    LoggerManager::GetLogger("Kelvane.CommonSdk.Collections.DictionaryAccumulator")
        .Error(error, LogMessage(text), CallSite(method, std::source_location::current()));
}

template <typename T>
void AddOnce(std::vector<T> &set, const T &item) {
    if (std::ranges::find(set, item) == set.end())
        set.push_back(item);
}

// The providers are copied, since a provider may add or remove others.
template <typename Provider, typename F>
void AskProviders(std::vector<Provider> providers, F take) {
    for (const Provider &provider : providers) {
        try {
            if (const auto answer = provider())
                take(answer);
        } catch (...) {
            const std::exception_ptr error = std::current_exception();
            LogAccumulatorError("AccumulateFuture", error, "Problem executing provider: " + MessageOf(error));
        }
    }
}

}

// The prefix is joined by a colon without a space, so "Net" starts the lines with "Net:Validation
// error". The logger is held by reference and must outlive this object.
DictionaryAccumulatorValidationLogger::DictionaryAccumulatorValidationLogger(const std::optional<std::string> &prefix,
                                                                             LogLevel defaultLogLevel, Logger *logger)
    : prefix(prefix ? *prefix + ':' : ""), defaultLogLevel(defaultLogLevel),
      logger(logger ? *logger
                    : LoggerManager::GetLogger("Kelvane.CommonSdk.Collections.DictionaryAccumulatorValidationLogger")) {
}

void DictionaryAccumulatorValidationLogger::Process(const DictionaryAccumulatorErrors &errors) {
    for (const DictionaryAccumulatorError &error : errors) {
        if (error.error)
            logger.Log(error.logLevel.value_or(defaultLogLevel), nullptr, LineFor(error));
    }
}

// `error.error` must have a text, which Process checks. With the prefix "Net:", the key "port",
// the value 0 and the text "too small", the line is "Net:Validation error for key 'port', value
// '0': too small".
std::string DictionaryAccumulatorValidationLogger::LineFor(const DictionaryAccumulatorError &error) const {
    std::vector<std::string> subjects;
    if (error.key)
        subjects.push_back("key '" + *error.key + "'");
    if (!error.value.IsNull())
        subjects.push_back("value '" + Detail::ItemText(error.value) + "'");
    return prefix + "Validation error" + (subjects.empty() ? "" : " for ") + Join(", ", subjects) + ": " + *error.error;
}

DictionaryAccumulator::DictionaryAccumulator(ErrorHandler errorHandler)
    : DictionaryAccumulator(InjectorScope::GetInjector<ICommonInjector>()->Executor().Value(),
                            std::move(errorHandler)) {}

void DictionaryAccumulator::AddProvider(const DictionaryAccumulatorFutureProvider &provider) {
    AddOnce(providers, provider);
}

void DictionaryAccumulator::AddProvider(const DictionaryAccumulatorProvider &provider) {
    AddOnce(legacyProviders, provider);
}

void DictionaryAccumulator::AddProvider(const PairProvider &provider) {
    // The wrapper is a new delegate, so equal pair providers aren't recognized: one that is added
    // twice is asked twice. A missing pair becomes a null dictionary, which AskProviders skips.
    legacyProviders.emplace_back([provider] {
        const auto pair = provider();
        return pair ? Dictionary{{pair->first, pair->second}} : Dictionary(nullptr);
    });
}

void DictionaryAccumulator::AddKeyValidator(const std::string &key, KeyValidator validator) {
    if (validator)
        keyValidators.insert_or_assign(key, std::move(validator));
    else
        keyValidators.erase(key);
}

void DictionaryAccumulator::AddDictionaryValidator(const DictionaryValidator &validator) {
    AddOnce(dictionaryValidators, validator);
}

FuturePtr<ReadOnlyDictionary<>> DictionaryAccumulator::AccumulateFuture(bool recompute) {
    // Before the first merge there is no future to return, so even false starts one.
    if (!recompute && lastDictionary)
        return lastDictionary;
    FutureCollector<ReadOnlyDictionary<>> collector(*executor);
    // Future providers are asked before the legacy ones, whatever the order in which both were
    // added. Plain answers are wrapped in completed futures, so that the collector can take both
    // kinds alike.
    AskProviders(providers, [&](const FuturePtr<ReadOnlyDictionary<>> &future) { collector.Add(future); });
    AskProviders(legacyProviders,
                 [&](const ReadOnlyDictionary<> &given) { collector.Add(CompletedFuture(*executor, given)); });
    lastDictionary = collector.Build()->Then([self = Ref(this)](const FutureCollectorValue<ReadOnlyDictionary<>> &all) {
        return self->InternalAccumulate(all.completed);
    });
    return lastDictionary;
}

// For {a:1} and then {a:2,b:3}, this logs `a` as a duplicate and returns {a:2,b:3}. Both values of
// `a` are validated, so a complaint may be about a value that isn't in the result.
ReadOnlyDictionary<> DictionaryAccumulator::InternalAccumulate(const std::vector<ReadOnlyDictionary<>> &dictionaries) {
    DictionaryAccumulatorErrors errors;
    Dictionary merged;
    for (const ReadOnlyDictionary<> &dictionary : dictionaries) {
        for (const auto &[key, value] : dictionary) {
            if (merged.Has(key))
                LogAccumulatorError("InternalAccumulate", nullptr,
                                    Format("Multiple DictionaryAccumulatorProviders returned key `{0}`!", key));
            ValidateEntry(key, value, errors);
            merged.Set(key, value);
        }
    }
    ValidateWhole(merged, errors);
    // Set before the handler runs, so that ValidationErrors() already has this merge's errors
    // then.
    validationErrors = errors;
    if (errorHandler)
        errorHandler->Process(errors);
    return merged;
}

void DictionaryAccumulator::ValidateEntry(std::string_view key, const Value &value,
                                          DictionaryAccumulatorErrors &errors) const {
    const auto validator = keyValidators.find(key);
    if (validator == keyValidators.end())
        return;
    try {
        // The complaint gets no level, so a logging handler uses its default. If the validator
        // throws, that goes only to the log, and `errors` gets nothing.
        if (const std::optional<std::string> complaint = validator->second(key, value))
            errors.push_back({std::string(key), value, complaint});
    } catch (...) {
        const std::exception_ptr error = std::current_exception();
        LogAccumulatorError("InternalAccumulate", error,
                            Format("Validation failed for key '{0}', value '{1}': {2}", key, Detail::ItemText(value),
                                   MessageOf(error)));
    }
}

void DictionaryAccumulator::ValidateWhole(const ReadOnlyDictionary<> &merged,
                                          DictionaryAccumulatorErrors &errors) const {
    // The loop runs over a copy, since a validator may add others, which could invalidate the
    // iterators.
    for (const DictionaryValidator &validator : std::vector(dictionaryValidators)) {
        try {
            std::ranges::move(validator(merged), std::back_inserter(errors));
        } catch (...) {
            const std::exception_ptr error = std::current_exception();
            LogAccumulatorError("InternalAccumulate", error, "Validation failed: " + MessageOf(error));
        }
    }
}

}
