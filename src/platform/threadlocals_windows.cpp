#include <algorithm>
#include <pthread.h>

/// For a thread that ends, MinGW frees the memory of its `thread_local` objects before it destroys them. That damages the heap,
/// or stops the thread with a lock that the program waits for when it ends. So nothing frees that memory here: it is little, and
/// few threads end.
extern "C" [[gnu::constructor]] void keepThreadLocals()
{
    static thread_local char object;
    const void *const volatile wanted = &object;
    for (pthread_key_t key = 0; key < 8; ++key) {
        const auto objects = static_cast<const void *const *>(pthread_getspecific(key)); // the first is their number
        const size_t count = objects ? size_t(objects[0]) : 0;
        if (count == 0 || count > 10'000 || std::find(objects + 1, objects + 1 + count, wanted) == objects + 1 + count)
            continue;
        pthread_key_delete(key);
        for (pthread_key_t taken = key + 1; taken != key;) // so that nobody else gets it
            if (pthread_key_create(&taken, nullptr) != 0)
                break;
        pthread_setspecific(key, objects); // what this thread has so far: others don't run yet
        return;
    }
}
