// Where every part of the game finds every service, by the interface it was registered under.
#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

class IServiceLocator {
public:
    virtual ~IServiceLocator() = default;

    // Asking for a missing service and registering one twice are programming errors.
    template <class T> T* getService() const { return static_cast<T*>(get(KEY<T>)); }
    template <class T> void registerService(T* service) { add(KEY<T>, service, {}); } // lives elsewhere, as components do
    template <class T> void registerService(std::unique_ptr<T> service) {             // lives as long as the locator
        T* const held = service.get();
        add(KEY<T>, held, std::move(service));
    }
    template <class T> void unregisterService(const T*) { remove(KEY<T>); } // whichever object it holds
    template <class T> bool hasService() const { return has(KEY<T>); }

protected:
    using Key = std::string_view; // the type's name
    template <class T> static constexpr Key nameOfType() {
        constexpr std::string_view all = __PRETTY_FUNCTION__; // "... [T = ITimerManager]"
        constexpr std::size_t start = all.rfind("T = ") + 4;
        return all.substr(start, all.size() - 1 - start);
    }
    template <class T> static constexpr Key KEY = nameOfType<T>();

private:
    virtual void* get(Key type) const = 0;
    virtual void add(Key type, void* service, std::shared_ptr<void> owner) = 0;
    virtual void remove(Key type) = 0;
    virtual bool has(Key type) const = 0;
};

class ServiceLocator : public IServiceLocator {
public:
    ~ServiceLocator() override; // the newest service goes first

private:
    struct Entry {
        Key type;
        void* service;
        std::shared_ptr<void> owner;
    };
    const Entry* find(Key type) const;
    void* get(Key type) const override;
    void add(Key type, void* service, std::shared_ptr<void> owner) override;
    void remove(Key type) override;
    bool has(Key type) const override { return find(type); }

    std::vector<Entry> services;
};
