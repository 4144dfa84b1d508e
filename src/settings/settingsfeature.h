#pragma once

class RecordLists;

void addSettingsFeature(RecordLists &lists);
