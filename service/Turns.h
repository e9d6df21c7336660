#pragma once

#include <deque>
#include <map>
#include <optional>
#include <string>

namespace Kelvaro::Backend {

/// What waits, each behind the others from the same place. The places take turns: whoever brings most waits
/// longest, and nobody else waits for more than one turn of each other place.
template <class T>
class Turns {
public:
    struct Turn {
        std::string from;
        T what;
    };

    void add(const std::string& from, T what) {
        waiting_[from].push_back(std::move(what));
        ++count_;
    }
    std::size_t count() const { return count_; }
    std::size_t countFrom(const std::string& from) const {
        const auto line = waiting_.find(from);
        return line == waiting_.end() ? 0 : line->second.size();
    }

    /// Takes the next one out; none where nothing waits, or only from places that `mayGo` holds back.
    template <class MayGo>
    std::optional<Turn> next(const MayGo& mayGo) {
        auto line = waiting_.upper_bound(last_);
        for (std::size_t i = 0; i < waiting_.size(); ++i, ++line) {
            if (line == waiting_.end()) line = waiting_.begin();
            if (!mayGo(line->first)) continue;
            last_ = line->first;
            Turn turn{last_, std::move(line->second.front())};
            line->second.pop_front();
            if (line->second.empty()) waiting_.erase(line);
            --count_;
            return turn;
        }
        return std::nullopt;
    }
    std::optional<Turn> next() {
        return next([](auto&) { return true; });
    }

private:
    std::map<std::string, std::deque<T>> waiting_;  // no line is empty
    std::size_t count_ = 0;
    std::string last_;  // whose turn it was
};

}  // namespace Kelvaro::Backend
