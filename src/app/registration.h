// What data files may name: each folder registers its component classes in one function.
#pragma once

void registerEngine();
void registerCore();

void registerGame(); // all of them, and the services that a session starts
