#pragma once

#include <vector>

#include "shared/ObjectPool.h"

namespace Kelvaro::SharedUtil {

/// Lists that keep their room from one use to the next.
template <class T>
class ListPool {
public:
    using List = std::vector<T>;

    static List& Get() { return pool().Get(); }
    static void Release(List& list) { pool().Release(list); }
    static void Clear(List& list) { list.clear(); }

private:
    static ObjectPool<List>& pool() {
        static ObjectPool<List> shared({}, &Clear);
        return shared;
    }
};

}  // namespace Kelvaro::SharedUtil
