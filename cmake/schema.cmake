# Writes the source that tells the program which schema it was built with: cmake -DROOT=... -DSOURCE=... -P schema.cmake
execute_process(COMMAND ${ROOT}/database/version OUTPUT_VARIABLE answer COMMAND_ERROR_IS_FATAL ANY)
separate_arguments(answer UNIX_COMMAND ${answer})
list(GET answer 0 version)
list(GET answer 1 digest)
file(WRITE ${SOURCE} "#include \"framework/data/ProgramSchema.h\"

[[maybe_unused]] static const TProgramSchema Built = ProgramSchema = {${version}, \"${digest}\"};
")
