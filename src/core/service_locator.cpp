/*
 * Keeps services in one vector in order of registration, keyed by type name; get() and add() both
 * go through find() and report a missing or duplicate key with fail().
 */
#include "core/service_locator.h"
#include "engine/fail.h"
#include "engine/text.h"

#include <algorithm>

// Popped one by one from the back, because the vector's own destructor promises no order.
ServiceLocator::~ServiceLocator() {
    while (!services.empty()) services.pop_back();
}

const ServiceLocator::Entry* ServiceLocator::find(Key type) const {
    const auto found = std::ranges::find(services, type, &Entry::type);
    return found == services.end() ? nullptr : &*found;
}

void* ServiceLocator::get(Key type) const {
    const Entry* entry = find(type);
    if (!entry) fail(concat("The requested service ", type, " is not registered"));
    return entry->service;
}

void ServiceLocator::add(Key type, void* service, std::shared_ptr<void> owner) {
    if (find(type)) fail(concat("The registered service ", type, " is already registered"));
    services.push_back({type, service, std::move(owner)});
}

void ServiceLocator::remove(Key type) {
    std::erase_if(services, [&](const Entry& entry) { return entry.type == type; });
}
